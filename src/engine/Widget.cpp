/*
 * Turns anchors, pivot and size into an object's position and rectangle, and keeps both in step
 * with the parent. Settle readies what content gave, then Place does the work; setters that touch
 * anchors, pivot or size change the number and call it. Place passes a new size on to the children
 * and to layouts. anchorPoint and wholeSize_ keep its last result, which the next change is
 * measured against.
 */
#include "engine/Widget.h"

#include <algorithm>

#include "engine/Canvas.h"
#include "engine/Layout.h"

DESCRIBE(Widget, anchors, pivot, size, margins, anchorPoint)

namespace {

struct NamedAnchors {
  std::string_view name;
  Anchors anchors;
};

constexpr NamedAnchors namedAnchors[] = {
    {"TopLeft", {{0, 1}, {0, 1}}},
    {"Top", {{0.5f, 1}, {0.5f, 1}}},
    {"TopRight", {{1, 1}, {1, 1}}},
    {"Left", {{0, 0.5f}, {0, 0.5f}}},
    {"Center", {{0.5f, 0.5f}, {0.5f, 0.5f}}},
    {"Right", {{1, 0.5f}, {1, 0.5f}}},
    {"BottomLeft", {{0, 0}, {0, 0}}},
    {"Bottom", {{0.5f, 0}, {0.5f, 0}}},
    {"BottomRight", {{1, 0}, {1, 0}}},
    {"Fill", {{0, 0}, {1, 1}}},
    {"FillTop", {{0, 1}, {1, 1}}},
    {"FillMiddle", {{0, 0.5f}, {1, 0.5f}}},
    {"FillBottom", {{0, 0}, {1, 0}}},
    {"FillLeft", {{0, 0}, {0, 1}}},
    {"FillCenter", {{0.5f, 0}, {0.5f, 1}}},
    {"FillRight", {{1, 0}, {1, 1}}},
};

}  // namespace

void Read(Reader& reader, Anchors& anchors) {
  if (IsText(reader)) {
    const std::string name = ReadText(reader);
    const auto named = std::ranges::find(namedAnchors, name, &NamedAnchors::name);
    if (named == std::end(namedAnchors)) {
      Fail(reader, "'" + name + "' is no place like \"TopLeft\", \"Center\" or \"Fill\"");
    }
    anchors = named->anchors;
  } else if (ListSize(reader) == 2) {
    Read(reader, anchors.min);
    anchors.max = anchors.min;
  } else {
    Vec4 part{0};
    Read(reader, part);
    anchors = {{part.x, part.y}, {part.z, part.w}};
  }
}

void Write(Writer& writer, const Anchors& anchors) {
  Write(writer, Vec4(anchors.min, anchors.max));
}

// ---- Places

void Widget::Settle() {
  // From here on the pivot is a number of its own, and later anchors no longer move it.
  if (!pivot) pivot = anchors.Center();
  if (margins != Vec4(0)) {
    const Vec2 min(margins.x, margins.w), max(-margins.z, -margins.y);
    margins = Vec4(0);
    // With left 10, right 20 and the pivot in the middle, min is 10 and max -20: size becomes -30
    // and position moves by 10 - 15 = -5. In a parent 100 wide that covers 10 to 80. Margins are
    // cleared first, so a second call adds nothing.
    for (const int axis : {0, 1}) {
      if (anchors.min[axis] == anchors.max[axis]) continue;
      size[axis] = max[axis] - min[axis];
      Owner().position[axis] += min[axis] + size[axis] * (*pivot)[axis];
    }
  }
  Place();
}

Rect Widget::ParentRect() const {
  const SceneObject* parent = Owner().Parent();
  const Widget* above = parent ? parent->Find<Widget>() : nullptr;
  return above ? above->LocalRect() : Rect{};
}

void Widget::Place() {
  const Rect parent = ParentRect();
  const Vec2 corner(parent.x, parent.y);
  const Vec2 stretch = (anchors.max - anchors.min) * parent.Size();
  const Vec2 nowAnchoredAt = corner + anchors.min * parent.Size() + stretch * Pivot();
  // Only the shift of the anchor point is added, so the anchored position stays. The first time
  // anchorPoint is 0, which turns a position counted from the anchors into one from the parent's
  // pivot.
  Owner().position += Vec3(nowAnchoredAt - anchorPoint, 0);
  anchorPoint = nowAnchoredAt;

  const Vec2 former = wholeSize_;
  wholeSize_ = stretch + size;
  // Ends the recursion where no size changes. A new pivot alone also stops here, though it moves
  // the rectangle's corner; that is why SetPivot calls PlaceChildren itself.
  if (wholeSize_ == former) return;
  PlaceChildren();
  if (Layout* own = Find<Layout>()) own->Arrange();
  if (SceneObject* object = Owner().Parent()) {
    if (Layout* layout = object->Find<Layout>()) layout->Arrange();
  }
}

void Widget::PlaceChildren() {
  for (int i = 0; i < Owner().ChildCount(); ++i) {
    if (Widget* child = Owner().Child(i).Find<Widget>()) child->Place();
  }
}

// ---- Changes

void Widget::SetSize(Vec2 whole) {
  // The stretch stays out of it: at 100 of stretch and a size of -30, asking for 90 adds 20, and
  // 100 - 10 is 90.
  size += whole - wholeSize_;
  Place();
}

void Widget::SetSizeDelta(Vec2 to) {
  size = to;
  Place();
}

void Widget::SetAnchoredPosition(Vec2 fromAnchors) {
  Owner().position = Vec3(anchorPoint + fromAnchors, Owner().position.z);
}

void Widget::SetAnchors(Anchors to) {
  anchors = to;
  Place();
}

void Widget::SetPivot(Vec2 to) {
  if (Pivot() == to) return;
  pivot = to;
  Place();
  PlaceChildren();
}

Vec2 Widget::OffsetMin() const { return AnchoredPosition() - size * Pivot(); }
Vec2 Widget::OffsetMax() const { return AnchoredPosition() + size * (1.0f - Pivot()); }

void Widget::SetOffsets(Vec2 min, Vec2 max) {
  size = max - min;
  SetAnchoredPosition(min + size * Pivot());
  Place();
}

void Widget::FillParent() {
  Owner().scale = Vec3(1);
  Owner().position.z = 0;
  SetAnchors({{0, 0}, {1, 1}});
  SetOffsets({0, 0}, {0, 0});
}

// ---- In the world

Vec3 Widget::WorldCenter() const { return Owner().ToWorld(Vec3(LocalRect().Center(), 0)); }

bool Widget::Contains(Vec3 worldPoint) const {
  return LocalRect().Contains(Owner().ToLocal(worldPoint));
}
