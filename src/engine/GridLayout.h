#pragma once

#include "engine/Layout.h"

// Widgets in cells of one size, line by line or column by column.
class GridLayout : public Layout {
  COMPONENT(GridLayout, Layout)

 public:
  Vec2 cellSize{100, 100};
  Vec2 spacing{0};
  int columns = 0;  // 0: as many as fit
  int rows = 0;     // if set, columns are filled first, each with so many

 private:
  Vec2 Place(std::span<Widget* const> widgets) override;
};
