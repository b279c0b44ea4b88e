/*
 * Gives a graphic the widget it is drawn over. SizeWidget leaves alone a widget with a size delta
 * or with stretched anchors.
 */
#include "engine/WidgetGraphic.h"

#include "engine/Widget.h"

DESCRIBE(WidgetGraphic, catchesTaps)

void WidgetGraphic::OnAttach() {
  if (!Find<Widget>()) Owner().Add<Widget>();
}

Widget& WidgetGraphic::GetWidget() const { return Get<Widget>(); }

void WidgetGraphic::SizeWidget(Vec2 natural) {
  Widget& widget = GetWidget();
  const Anchors& anchors = widget.GetAnchors();
  if (widget.SizeDelta() == Vec2(0) && anchors.min == anchors.max) widget.SetSize(natural);
}
