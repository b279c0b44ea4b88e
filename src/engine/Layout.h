#pragma once

#include <span>

#include "engine/Component.h"

class Widget;

// Arranges the active widgets right below its own, at once when one comes, goes, moves up or down
// or changes its size. See ListLayout and GridLayout.
class Layout : public Component {
  COMPONENT(Layout, Component)

 public:
  void Arrange();

  Vec4 padding{0};    // left, top, right, bottom
  bool grows = true;  // its own widget becomes as long as what it arranges: for scroll views

 protected:
  // Places them, inside the padding, and returns the size that they need; 0 where it doesn't
  // matter.
  virtual Vec2 Place(std::span<Widget* const> widgets) { return {0, 0}; }
  // Puts a widget's upper left corner that far right of and below that of the padded rectangle.
  void Put(Widget& widget, Vec2 rightAndDown) const;
  Vec2 InnerSize() const;

 private:
  void OnAttach() override { Arrange(); }
  void OnChildrenChanged() override { Arrange(); }

  bool arranging_ = false;
};
