#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

// Smooth chance without a visible grid (OpenSimplex), about -1 to 1. The same seed gives the same
// values everywhere.
class SimplexNoise {
 public:
  SimplexNoise();  // seeded by the clock
  explicit SimplexNoise(int64_t seed);

  float Evaluate(float x, float y) const;
  float Evaluate(float x, float y, float z) const;
  float Evaluate(float x, float y, float z, float w) const;

 private:
  template <size_t dimensions>
  float Sum(const std::array<float, dimensions>& place) const;

  std::array<uint8_t, 256> perm;  // chooses the gradient of each lattice point
};
