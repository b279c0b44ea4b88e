/*
 * Puts widgets of one size into a grid and returns the length of the axis that grows with their
 * number, and 0 for the other.
 */
#include "engine/GridLayout.h"

#include <algorithm>
#include <cmath>

#include "engine/Widget.h"

DESCRIBE(GridLayout, cellSize, spacing, columns, rows)

Vec2 GridLayout::Place(std::span<Widget* const> widgets) {
  const int count = static_cast<int>(widgets.size());
  // The last cell has no spacing after it, so one is added first: width 320, cells of 100 and
  // spacing 10 give 330 / 110 = 3.
  const float fit = (InnerSize().x + spacing.x) / (cellSize.x + spacing.x);
  const int across = columns > 0 ? columns : std::max(1, static_cast<int>(fit + 0.001f));

  for (int i = 0; i < count; ++i) {
    const Vec2 cell = rows > 0 ? Vec2(i / rows, i % rows) : Vec2(i % across, i / across);
    const Vec2 place = cell * (cellSize + spacing);
    Put(*widgets[i], place);
    widgets[i]->SetSize(cellSize);
    Put(*widgets[i], place);
  }
  const auto length = [&](int cells, int axis) {
    return cells > 0 ? cells * (cellSize[axis] + spacing[axis]) - spacing[axis] : 0;
  };
  // Rounds up, so a line begun counts in full: 7 widgets with 3 rows take (7 + 2) / 3 = 3 columns.
  if (rows > 0) return {length((count + rows - 1) / rows, 0), 0};
  return {0, length((count + across - 1) / across, 1)};
}
