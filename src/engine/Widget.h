#pragma once

#include <optional>

#include "engine/Component.h"

// The part of its parent's rectangle that a widget hangs on, 0 to 1 from the lower left corner: a
// point, or a stretch with which it grows. Content names it ("Center", "Top", "BottomLeft", "Fill",
// "FillTop" …) or gives [x, y] or [left, bottom, right, top].
struct Anchors {
  Vec2 min{0.5f}, max{0.5f};

  Vec2 Center() const { return (min + max) * 0.5f; }
  friend bool operator==(const Anchors&, const Anchors&) = default;
};
void Read(Reader&, Anchors&);
void Write(Writer&, const Anchors&);

// A rectangle that hangs on the rectangle of the widget above it. Its object's `position` is where
// its pivot lies, seen from the parent's pivot, and may be moved like that of any object. When the
// parent's rectangle changes, the widget and those below it follow at once; so its place in the
// world can be read at any time, also before it is first drawn or while it is inactive.
//
// In content, `position` is counted from the anchors, and the pivot is, if not given, the middle of
// the anchors. So this one hangs in the upper right corner, 24 units from the edges:
//
//   { "name": "Close", "position": [-24, -24],
//     "Widget": { "anchors": "TopRight", "size": [66, 66] } }
class Widget : public Component {
  COMPONENT(Widget, Component)

 public:
  Vec2 Size() const { return wholeSize_; }
  void SetSize(Vec2 whole);
  Rect LocalRect() const {
    return {-Pivot().x * Size().x, -Pivot().y * Size().y, Size().x, Size().y};
  }

  // Of the pivot, from the same point of the anchors.
  Vec2 AnchoredPosition() const { return Vec2(Owner().position) - anchorPoint; }
  void SetAnchoredPosition(Vec2 fromAnchors);

  // What is already set stays the same number: the anchored position, and what the size adds to
  // the anchors. So set anchors and pivot first.
  void SetAnchors(Anchors to);
  void SetPivot(Vec2 to);
  const Anchors& GetAnchors() const { return anchors; }
  Vec2 Pivot() const { return pivot.value_or(anchors.Center()); }

  // How far its corners lie from the lower left and the upper right end of its anchors.
  Vec2 OffsetMin() const;
  Vec2 OffsetMax() const;
  void SetOffsets(Vec2 min, Vec2 max);
  void FillParent();  // anchors, offsets, place and scale: it covers the parent exactly

  Vec3 WorldCenter() const;
  bool Contains(Vec3 worldPoint) const;  // as seen from the front

  Vec2 SizeDelta() const { return size; }  // what it is larger than the stretch of its anchors
  void SetSizeDelta(Vec2 to);

 private:
  friend class Layout;

  void OnAttach() override { Settle(); }
  void Settle();  // what content has said becomes its place and size; more than once is harmless
  void Place();   // after a change of its own numbers or of the parent's rectangle
  void PlaceChildren();
  Rect ParentRect() const;

  Anchors anchors;
  std::optional<Vec2> pivot;
  Vec2 size{0};     // where the anchors are a stretch: what it is larger than that
  Vec4 margins{0};  // left, top, right, bottom, on stretches only: in place of size and position

  Vec2 anchorPoint{0};  // from the parent's pivot; what AnchoredPosition counts from
  Vec2 wholeSize_{0};
};
