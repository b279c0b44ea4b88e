/*
 * Picks, replaces and combines the components of vectors, and builds checks, projections and a
 * hash for keys on that. Vectors come in by value and results go out as new ones, so a caller who
 * ignores the result has changed nothing. The angle is worked out in the source file; the rest are
 * short formulas that can be used in any order.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/Math.h"

// Vectors by their components. The vertical axis is y.
class VectorExtensionMethods {
 public:
  static Vec2 XY(Vec3 v) { return {v.x, v.y}; }
  static Vec2 XZ(Vec3 v) { return {v.x, v.z}; }
  static Vec2 ZY(Vec3 v) { return {v.z, v.y}; }
  static Vec2 ZX(Vec3 v) { return {v.z, v.x}; }
  static Vec2 YZ(Vec3 v) { return {v.y, v.z}; }
  static Vec2 YX(Vec3 v) { return {v.y, v.x}; }
  static Vec2 FromXZ(Vec3 v) { return XZ(v); }
  static Vec2 XMinusY(Vec3 v) { return {v.x, -v.y}; }
  static Vec2 MinusXZ(Vec3 v) { return {-v.x, v.z}; }
  static Vec2 MinusZY(Vec3 v) { return {-v.z, v.y}; }

  static Vec3 WithX(Vec3 v, float x) { return {x, v.y, v.z}; }
  static Vec3 WithY(Vec3 v, float y) { return {v.x, y, v.z}; }
  static Vec3 WithZ(Vec3 v, float z) { return {v.x, v.y, z}; }
  static Vec2 WithX(Vec2 v, float x) { return {x, v.y}; }
  static Vec2 WithY(Vec2 v, float y) { return {v.x, y}; }
  static Vec3 WithZ(Vec2 v, float z) { return {v.x, v.y, z}; }
  static Vec3 MulY(Vec3 v, float factor) { return {v.x, v.y * factor, v.z}; }

  // About the vertical axis.
  static Vec3 Rotate180(Vec3 v) { return {-v.x, v.y, -v.z}; }
  // Takes (1, 0, 0) to (0, 0, 1), where the turn to the right takes it to (0, 0, -1). One undoes
  // the other.
  static Vec3 Rotate90left(Vec3 v) { return {-v.z, v.y, v.x}; }
  static Vec3 Rotate90right(Vec3 v) { return {v.z, v.y, -v.x}; }

  static Vec3 Abs(Vec3 v) { return glm::abs(v); }
  static Vec3 MulEveryAxis(Vec3 a, Vec3 b) { return a * b; }
  // A quotient, not a difference: (6, 8, 10) and (2, 4, 5) give (3, 2, 2). A zero in b gives
  // infinity or NaN, which Valid turns into a zero vector.
  static Vec3 DiffEveryAxis(Vec3 a, Vec3 b) { return a / b; }
  // Compares with signs: (-5, 2, 1) gives 2, while FarestAxisAbs gives 5 and FarestAxis -5.
  static float BiggestAxis(Vec3 v) { return std::max({v.x, v.y, v.z}); }
  static float SmallestAxis(Vec3 v) { return std::min({v.x, v.y, v.z}); }
  static float FarestAxisAbs(Vec3 v) { return BiggestAxis(Abs(v)); }
  static float FarestAxis(Vec3 v) {  // with its sign
    const float farest = FarestAxisAbs(v);
    // The exact comparison holds because farest is one of these absolute values, unrounded. In a
    // tie x goes before y, and y before z: (3, -3, 0) gives 3.
    return std::abs(v.x) == farest ? v.x : std::abs(v.y) == farest ? v.y : v.z;
  }
  static bool IsAnyBigger(Vec3 v, float value) { return BiggestAxis(v) > value; }

  static bool IsValid(float number) { return std::isfinite(number); }
  static bool IsValid(Vec2 v) { return IsValid(v.x) && IsValid(v.y); }
  static bool IsValid(Vec3 v) { return IsValid(XY(v)) && IsValid(v.z); }
  // One bad component discards the whole vector: (NaN, 4) becomes (0, 0), not (0, 4).
  static Vec2 Valid(Vec2 v) { return IsValid(v) ? v : Vec2(0); }
  static Vec3 Valid(Vec3 v) { return IsValid(v) ? v : Vec3(0); }

  static float Dot(Vec2 v, Vec2 u) { return glm::dot(v, u); }
  // The sign tells the side: (1, 0) and (0, 1) give 1, and the other way round -1. It is reckoned
  // unsigned because overflow of signed numbers is undefined.
  static int Cross(glm::ivec2 v, glm::ivec2 u) {
    const glm::uvec2 a(v), b(u);  // too large a result wraps around
    return static_cast<int>(a.x * b.y - a.y * b.x);
  }
  static bool Equals(Vec2 a, Vec2 b) { return a == b; }
  // Negative values pass however large they are: (-9, 4) with limits 5 and 3 gives (-9, 3).
  static Vec2 Clamp(Vec2 v, float clampX, float clampY) {  // from above alone
    return {std::min(v.x, clampX), std::min(v.y, clampY)};
  }

  // Where one point lies as seen from the other: 0 is up, 90 left, 180 down, 270 right.
  static float CalculateAngle(Vec3 from, Vec3 to);

  // On the line through the origin, or through a point.
  static Vec3 NearestPointOnAxis(Vec3 axisDirection, Vec3 point, bool isNormalized = false) {
    // Whoever passes isNormalized vouches for length 1. The axis enters the result twice, so one
    // of length 2 would put the point four times too far out. A zero direction has no normal and
    // gives NaN.
    const Vec3 axis = isNormalized ? axisDirection : glm::normalize(axisDirection);
    return axis * glm::dot(point, axis);
  }
  static Vec3 NearestPointOnLine(
      Vec3 lineDirection, Vec3 point, Vec3 pointOnLine, bool isNormalized = false) {
    // Moves the line into the origin, projects there, and moves the result back.
    return pointOnLine + NearestPointOnAxis(lineDirection, point - pointOnLine, isNormalized);
  }

  // For places as keys: std::unordered_set<Vec3, Vector3EqualityComparer, Vector3EqualityComparer>.
  struct Vector3EqualityComparer {
    bool operator()(Vec3 a, Vec3 b) const { return a == b; }
    // Equal keys must have equal hashes, and std::hash keeps that even for 0 and -0. The factors
    // make the order of the components count. Keys match exactly, without tolerance, and one with
    // a NaN is never found again.
    size_t operator()(Vec3 v) const {
      const std::hash<float> hash;
      return (hash(v.x) * 31 + hash(v.y)) * 31 + hash(v.z);
    }
  };
  static constexpr Vector3EqualityComparer Vector3EqualityComparerInstance{};
};
