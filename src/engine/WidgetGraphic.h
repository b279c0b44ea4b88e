#pragma once

#include "engine/Graphic.h"

class Widget;

// What is drawn over a widget, which it brings along if its object has none.
class WidgetGraphic : public Graphic {
  COMPONENT(WidgetGraphic, Graphic)

 public:
  bool catchesTaps = false;  // keeps fingers from everything behind it

 protected:
  void OnAttach() override;
  Widget& GetWidget() const;
  // A widget that content has given no size takes this one.
  void SizeWidget(Vec2 natural);
};
