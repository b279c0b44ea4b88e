#include "library/SimplexNoise.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <numeric>
#include <ratio>
#include <vector>

namespace {

// The lattice is a grid of cubes, pressed together along its diagonal until neighbours are sqrt(2)
// apart. Stretching a place tells its cube, squishing brings a corner back.
template <size_t dimensions>
struct Lattice;

template <>
struct Lattice<2> {
  static constexpr float stretch = -0.211324865f, squish = 0.366025404f, norm = 1.0f / 47;
  static constexpr float longSide = 5, shortSide = 2;  // of a gradient
  static constexpr int GradientOf(int hash) { return (hash & 14) / 2; }
};

template <>
struct Lattice<3> {
  static constexpr float stretch = -1.0f / 6, squish = 1.0f / 3, norm = 1.0f / 103;
  static constexpr float longSide = 11, shortSide = 4;
  static constexpr int GradientOf(int hash) { return hash % 24; }
};

template <>
struct Lattice<4> {
  static constexpr float stretch = -0.138196601f, squish = 0.309016994f, norm = 1.0f / 30;
  static constexpr float longSide = 3, shortSide = 1;
  static constexpr int GradientOf(int hash) { return (hash & 252) / 4; }
};

template <size_t dimensions>
using Vector = std::array<float, dimensions>;

float Total(const auto& parts) { return std::accumulate(parts.begin(), parts.end(), 0.0f); }

// One direction after the other is the long one, for each choice of signs.
template <size_t dimensions>
constexpr auto MakeGradients() {
  std::array<Vector<dimensions>, dimensions << dimensions> gradients{};
  for (size_t i = 0; i < gradients.size(); ++i) {
    const size_t longOne = i % dimensions;
    size_t signs = i / dimensions;
    if (dimensions == 3) signs ^= 1;  // in space the first ones point to the left
    for (size_t axis = 0; axis < dimensions; ++axis) {
      const float length =
          axis == longOne ? Lattice<dimensions>::longSide : Lattice<dimensions>::shortSide;
      gradients[i][axis] = signs >> axis & 1 ? -length : length;
    }
  }
  return gradients;
}

// A lattice point that can reach places in the cube at 0.
template <size_t dimensions>
struct Contribution {
  std::array<int, dimensions> offset;
  Vector<dimensions> displacement;  // from it to the cube's first corner
};

// The cube's corners, and those beside it that lie one step off on one axis while they are at the
// cube's other end on another.
template <size_t dimensions>
std::vector<Contribution<dimensions>> FindContributions() {
  std::vector<Contribution<dimensions>> found;
  for (int number = 0; number < 1 << 2 * dimensions; ++number) {
    Contribution<dimensions> point;
    int count[4] = {};  // of the coordinates -1, 0, 1 and 2
    for (size_t axis = 0; axis < dimensions; ++axis) {
      const int coordinate = number >> 2 * axis & 3;
      ++count[coordinate];
      point.offset[axis] = coordinate - 1;
    }
    const bool isCorner = count[0] + count[3] == 0;
    const bool isBeside = count[0] + count[3] == 1 && (count[0] ? count[2] : count[1]) > 0;
    if (!isCorner && !isBeside) continue;

    const float squished = Total(point.offset) * Lattice<dimensions>::squish;
    std::ranges::transform(point.offset, point.displacement.begin(),
        [&](int offset) { return -static_cast<float>(offset) - squished; });
    found.push_back(point);
  }
  return found;
}

template <size_t dimensions>
constexpr auto gradients = MakeGradients<dimensions>();
template <size_t dimensions>
const auto contributions = FindContributions<dimensions>();

}  // namespace

SimplexNoise::SimplexNoise()
    : SimplexNoise(
          std::chrono::duration_cast<std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>>(
              std::chrono::system_clock::now().time_since_epoch())
              .count()) {}

SimplexNoise::SimplexNoise(int64_t seed) {
  uint64_t state = static_cast<uint64_t>(seed);
  const auto advance = [&] { state = state * 6364136223846793005 + 1442695040888963407; };
  for (int i = 0; i < 3; ++i) advance();

  std::array<uint8_t, 256> source;
  std::iota(source.begin(), source.end(), 0);
  for (int i = 255; i >= 0; --i) {
    advance();
    int64_t chosen = static_cast<int64_t>(state + 31) % (i + 1);
    if (chosen < 0) chosen += i + 1;
    perm[i] = source[chosen];
    source[chosen] = source[i];
  }
}

template <size_t dimensions>
float SimplexNoise::Sum(const std::array<float, dimensions>& place) const {
  using Space = Lattice<dimensions>;
  const float stretched = Total(place) * Space::stretch;
  std::array<int, dimensions> cube;
  std::ranges::transform(place, cube.begin(),
      [&](float part) { return static_cast<int>(std::floor(part + stretched)); });
  const float squished = Total(cube) * Space::squish;

  float sum = 0;
  for (const Contribution<dimensions>& point : contributions<dimensions>) {
    Vector<dimensions> distance;
    float reach = 2;
    int hash = 0;
    for (size_t axis = 0; axis < dimensions; ++axis) {
      distance[axis] = place[axis] - (cube[axis] + squished) + point.displacement[axis];
      reach -= distance[axis] * distance[axis];
      hash = perm[(hash + cube[axis] + point.offset[axis]) & 255];
    }
    if (reach <= 0) continue;
    const Vector<dimensions>& gradient = gradients<dimensions>[Space::GradientOf(hash)];
    reach *= reach;
    sum += reach * reach *
           std::inner_product(gradient.begin(), gradient.end(), distance.begin(), 0.0f);
  }
  return sum * Space::norm;
}

float SimplexNoise::Evaluate(float x, float y) const { return Sum<2>({x, y}); }
float SimplexNoise::Evaluate(float x, float y, float z) const { return Sum<3>({x, y, z}); }
float SimplexNoise::Evaluate(float x, float y, float z, float w) const {
  return Sum<4>({x, y, z, w});
}
