#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/Math.h"

constexpr Vec4 everywhere{-1, -1, 1, 1};  // left, bottom, right and top of the screen

// Something that is drawn. Where two have equal looks, the player sees the same at the same place.
struct DrawnShape {
  uint64_t looks;
  Vec4 area;
};

// Where a picture differs from the one before: few areas, which may overlap a little. Both lists
// are in the order of drawing.
std::vector<Vec4> ChangedAreas(std::span<const DrawnShape> before, std::span<const DrawnShape> now);
