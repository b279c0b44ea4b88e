/*
 * Compares floats within a tolerance and scales grids in place.
 */
#pragma once

#include <cmath>

class FloatArrayExtensions {
 public:
  // The bound is strict: with delta 0, even equal numbers fail.
  static bool DeltaCompare(float a, float b, float delta) { return std::abs(a - b) < delta; }

  template <class Grid>
  static Grid& MultiplyScalar(Grid& grid, float scalar) {  // an array or list of rows
    for (auto& row : grid) {
      for (float& number : row) number *= scalar;
    }
    return grid;
  }
};
