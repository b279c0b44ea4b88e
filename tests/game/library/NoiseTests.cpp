/*
 * Samples two noise generators and checks properties instead of stored values. The first test
 * walks three overloads side by side along x, and the second compares points whose results must
 * agree.
 */
#include <doctest/doctest.h>

#include <cmath>
#include <utility>

#include "library/AltPerlin.h"
#include "library/SimplexNoise.h"

TEST_CASE("simplex noise is the same for the same seed, and has no jumps") {
  const SimplexNoise noise(7), same(7), other(8);
  bool differs = false;
  float last[3] = {noise.Evaluate(-4, 2), noise.Evaluate(-4, 2, 1), noise.Evaluate(-4, 2, 1, 3)};
  for (float x = -4; x < 8; x += 0.01f) {
    const float values[3] = {
        noise.Evaluate(x, 2), noise.Evaluate(x, 2, 1), noise.Evaluate(x, 2, 1, 3)};
    CHECK(values[0] == same.Evaluate(x, 2));
    CHECK(values[2] == same.Evaluate(x, 2, 1, 3));
    differs |= values[1] != other.Evaluate(x, 2, 1);
    for (int i = 0; i < 3; ++i) {
      CHECK(std::abs(values[i]) < 1);
      // std::exchange hands back the value of the step before and stores the new one. As last
      // begins at x = -4, the first difference is zero.
      CHECK(std::abs(values[i] - std::exchange(last[i], values[i])) < 0.05f);
    }
  }
  CHECK(differs);
}

TEST_CASE("perlin noise is half on whole coordinates, tiles, and adds up in octaves") {
  const AltPerlin noise, tiles(4);
  CHECK(noise.perlin(3, 255, -7) == 0.5f);
  CHECK(noise.perlin(0.3f, 0.4f, 0.5f) != 0.5f);
  // Between the two points x differs by one period of 4, y by two periods and z by one.
  CHECK(tiles.perlin(3.75f, 0.25f, 1.5f) == tiles.perlin(-0.25f, 8.25f, 5.5f));
  CHECK(tiles.perlin(3.9999f, 0.25f, 1.5f) ==
        doctest::Approx(tiles.perlin(0, 0.25f, 1.5f)).epsilon(0.001));

  const float coarse = noise.perlin(0.3f, 0.4f, 0.6f), fine = noise.perlin(0.6f, 0.8f, 1.2f);
  CHECK(noise.OctavePerlin(0.3f, 0.4f, 0.6f, 1, 0.5f) == coarse);
  // The second octave doubles the coordinates and has half the weight, and dividing by 1 + 0.5
  // brings the sum back to the range of one octave.
  CHECK(noise.OctavePerlin(0.3f, 0.4f, 0.6f, 2, 0.5f) ==
        doctest::Approx((coarse + fine * 0.5f) / 1.5f));
}
