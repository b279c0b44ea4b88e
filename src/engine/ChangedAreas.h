#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/Math.h"

// Something that is drawn. Where two have equal looks, the player sees the same at the same place.
struct DrawnShape {
  uint64_t looks;
  Vec4 area;  // left, bottom, right, top; -1 to 1 is the screen
};

// Where a picture differs from the one before: few areas, which may overlap a little. Both lists
// are in the order of drawing.
std::vector<Vec4> ChangedAreas(std::span<const DrawnShape> before, std::span<const DrawnShape> now);
