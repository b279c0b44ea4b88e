#include "engine/Random.h"

#include <cmath>
#include <stdexcept>

Random::Random() {
  std::random_device device;
  std::seed_seq seed{device(), device(), device(), device()};
  generator.seed(seed);
}

Random::Random(std::uint64_t seed) : generator(seed) {}

int Random::Below(int count) {
  if (count <= 0)
    throw std::invalid_argument("Asked for one of " + std::to_string(count) + " things");

  // The standard distributions differ from library to library. The upper half of the product
  // favours no number by more than one in four billion.
  const std::uint64_t chance = generator() >> 32;
  return static_cast<int>(chance * static_cast<std::uint64_t>(count) >> 32);
}

float Random::Between(float low, float high) {
  constexpr std::uint64_t steps = (1 << 24) - 1;  // as fine as a float is near 1
  return std::lerp(low, high, static_cast<float>(generator() & steps) / steps);
}
