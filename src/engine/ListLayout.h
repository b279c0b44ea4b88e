#pragma once

#include "engine/Layout.h"

// Widgets one below the other, or side by side.
class ListLayout : public Layout {
  COMPONENT(ListLayout, Layout)

 public:
  enum class Direction { Down, Right };
  enum class Align { Start, Center, End, Stretch };

  Direction direction = Direction::Down;
  float spacing = 0;
  Align align = Align::Center;      // across the direction
  Align alignAlong = Align::Start;  // of the whole row, when there is room to spare

 private:
  Vec2 Place(std::span<Widget* const> widgets) override;
};
NAMES(ListLayout::Direction, Down, Right)
NAMES(ListLayout::Align, Start, Center, End, Stretch)
