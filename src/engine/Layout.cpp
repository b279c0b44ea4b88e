/*
 * Arranges the active child widgets through Place, which a derived layout supplies, and then fits
 * its own widget around them if it grows. A changed size calls for a second Place, and arranging_
 * keeps the changes made on the way from starting it all over.
 */
#include "engine/Layout.h"

#include <algorithm>

#include "engine/Widget.h"

DESCRIBE(Layout, padding, grows, Arrange)

void Layout::Arrange() {
  if (arranging_ || !Find<Widget>()) return;  // arranging changes sizes, which asks for it again
  arranging_ = true;
  Get<Widget>().Settle();
  std::vector<Widget*> widgets;
  for (const auto& child : Owner().Children()) {
    Widget* widget = child->Alive() && child->IsActiveSelf() ? child->Find<Widget>() : nullptr;
    if (!widget) continue;
    widget->Settle();  // its own turn comes after that of its parent
    widgets.push_back(widget);
  }
  Guarded(*this, [&] {
    const Vec2 needed = Place(widgets);
    if (!grows) return;
    Widget& own = Get<Widget>();
    const Vec2 around(padding.x + padding.z, padding.y + padding.w);
    Vec2 size = own.Size();
    for (const int axis : {0, 1}) {
      // An axis that needs 0 keeps its size; a needed height of 100 with 10 of padding above and
      // below gives 120.
      if (needed[axis] > 0) size[axis] = needed[axis] + around[axis];
    }
    if (size == own.Size()) return;
    own.SetSize(size);
    Place(widgets);  // they hang on what has just changed
  });
  arranging_ = false;
}

Vec2 Layout::InnerSize() const {
  return Get<Widget>().Size() - Vec2(padding.x + padding.z, padding.y + padding.w);
}

void Layout::Put(Widget& widget, Vec2 rightAndDown) const {
  widget.SetAnchors({{0, 1}, {0, 1}});
  const Vec2 corner = Vec2(padding.x, -padding.y) + Vec2(rightAndDown.x, -rightAndDown.y);
  const Vec2 pivot = widget.Pivot();
  const Vec2 scale = widget.Owner().scale;
  // Moves from the corner to the pivot, with y pointing up: a centred pivot in a widget of 100 by
  // 40 at scale 1 lies 50 right and 20 down.
  widget.SetAnchoredPosition(corner + Vec2(pivot.x, pivot.y - 1) * widget.Size() * scale);
}
