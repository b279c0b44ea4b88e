/*
 * Computes smooth noise by blending the pulls of the eight corners of the unit cube around a
 * point. perlin splits each coordinate into a cube number and a place within it, hashes the
 * corners through the permutation table, and interpolates along x, then y, then z. OctavePerlin
 * adds up several such samples at doubling frequencies and scales the sum back.
 */
#include "library/AltPerlin.h"

#include <cmath>
#include <cstdint>

namespace {

constexpr uint8_t permutation[256] = {151, 160, 137, 91, 90, 15, 131, 13, 201, 95, 96, 53, 194, 233,
    7, 225, 140, 36, 103, 30, 69, 142, 8, 99, 37, 240, 21, 10, 23, 190, 6, 148, 247, 120, 234, 75,
    0, 26, 197, 62, 94, 252, 219, 203, 117, 35, 11, 32, 57, 177, 33, 88, 237, 149, 56, 87, 174, 20,
    125, 136, 171, 168, 68, 175, 74, 165, 71, 134, 139, 48, 27, 166, 77, 146, 158, 231, 83, 111,
    229, 122, 60, 211, 133, 230, 220, 105, 92, 41, 55, 46, 245, 40, 244, 102, 143, 54, 65, 25, 63,
    161, 1, 216, 80, 73, 209, 76, 132, 187, 208, 89, 18, 169, 200, 196, 135, 130, 116, 188, 159, 86,
    164, 100, 109, 198, 173, 186, 3, 64, 52, 217, 226, 250, 124, 123, 5, 202, 38, 147, 118, 126,
    255, 82, 85, 212, 207, 206, 59, 227, 47, 16, 58, 17, 182, 189, 28, 42, 223, 183, 170, 213, 119,
    248, 152, 2, 44, 154, 163, 70, 221, 153, 101, 155, 167, 43, 172, 9, 129, 22, 39, 253, 19, 98,
    108, 110, 79, 113, 224, 232, 178, 185, 112, 104, 218, 246, 97, 228, 251, 34, 242, 193, 238, 210,
    144, 12, 191, 179, 162, 241, 81, 51, 145, 235, 249, 14, 239, 107, 49, 192, 214, 31, 181, 199,
    106, 157, 184, 84, 204, 176, 115, 121, 50, 45, 127, 4, 150, 254, 138, 236, 205, 93, 222, 114,
    67, 29, 24, 72, 243, 141, 128, 195, 78, 66, 215, 61, 156, 180};

// Runs from 0 to 1 with no slope at either end, so neighbouring cubes join without a visible
// crease.
float Fade(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

// The low four bits of the hash choose a diagonal direction, and the result is its dot product
// with the offset from the corner: choice 1 gives -x + y, choice 14 gives y - x.
float CornerPull(int hash, float x, float y, float z) {
  const int choice = hash & 15;
  const float u = choice < 8 ? x : y;
  const float v = choice < 4 ? y : choice == 12 || choice == 14 ? x : z;
  return (choice & 1 ? -u : u) + (choice & 2 ? -v : v);
}

// The masks keep each index within the table, also when inc turns cube 255 into 256.
int CornerHash(int x, int y, int z) {
  return permutation[(permutation[(permutation[x & 255] + y) & 255] + z) & 255];
}

}  // namespace

int AltPerlin::inc(int number) const { return repeat > 0 ? (number + 1) % repeat : number + 1; }

float AltPerlin::perlin(float x, float y, float z) const {
  float within[3] = {x, y, z};
  int cube[3];
  for (int axis = 0; axis < 3; ++axis) {
    float& place = within[axis];
    // Floor also wraps negative places: with repeat 4, -0.5 becomes 3.5. That is cube 3, whose far
    // corner inc turns into 0, so the tiles meet.
    if (repeat > 0) place -= std::floor(place / repeat) * repeat;
    const float start = std::floor(place);
    cube[axis] = static_cast<int>(start) & 255;
    place -= start;
  }

  const auto corner = [&](int right, int up, int away) {
    const int hash = CornerHash(
        right ? inc(cube[0]) : cube[0], up ? inc(cube[1]) : cube[1], away ? inc(cube[2]) : cube[2]);
    return CornerPull(hash, within[0] - right, within[1] - up, within[2] - away);
  };
  const auto edge = [&](int up, int away) {
    return std::lerp(corner(0, up, away), corner(1, up, away), Fade(within[0]));
  };
  const auto side = [&](int away) {
    return std::lerp(edge(0, away), edge(1, away), Fade(within[1]));
  };
  return (std::lerp(side(0), side(1), Fade(within[2])) + 1) / 2;
}

float AltPerlin::OctavePerlin(float x, float y, float z, int octaves, float persistence) const {
  float total = 0, most = 0, frequency = 1, amplitude = 1;
  for (int octave = 0; octave < octaves; ++octave) {
    total += perlin(x * frequency, y * frequency, z * frequency) * amplitude;
    most += amplitude;
    amplitude *= persistence;
    frequency *= 2;
  }
  // Dividing by the summed amplitudes, 1.75 for three octaves at persistence 0.5, brings the
  // result back to perlin's range. It needs at least one octave, as the sum is 0 otherwise.
  return total / most;
}
