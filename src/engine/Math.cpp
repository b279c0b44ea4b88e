/*
 * Blends colours and converts between quaternions and angles in degrees. ToEuler undoes the order
 * of turns in FromEuler, so the two have to change together.
 */
#include "engine/Math.h"

#include <algorithm>
#include <cmath>

Color Mix(Color from, Color to, float fraction) {
  const auto mix = [fraction](float a, float b) { return a + (b - a) * fraction; };
  return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}

Quat FromEuler(Vec3 degrees) {
  const Vec3 half = glm::radians(degrees) * 0.5f;
  const Quat x(std::cos(half.x), std::sin(half.x), 0, 0);
  const Quat y(std::cos(half.y), 0, std::sin(half.y), 0);
  const Quat z(std::cos(half.z), 0, 0, std::sin(half.z));
  // Turns about z first, then x, then y, since the rightmost factor acts first.
  return y * x * z;
}

Vec3 ToEuler(const Quat& q) {
  // Rounding can push this slightly past 1, where asin would give NaN.
  const float sineX = std::clamp(2 * (q.w * q.x - q.y * q.z), -1.0f, 1.0f);
  Vec3 angles;
  if (std::abs(sineX) > 0.99999f) {
    // Looking straight up or down, a turn about z is one about y, too: it is all given to y.
    angles = {std::copysign(90.0f, sineX), glm::degrees(2 * std::atan2(q.y, q.w)), 0};
  } else {
    angles.x = glm::degrees(std::asin(sineX));
    angles.y =
        glm::degrees(std::atan2(2 * (q.w * q.y + q.x * q.z), 1 - 2 * (q.x * q.x + q.y * q.y)));
    angles.z =
        glm::degrees(std::atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.x * q.x + q.z * q.z)));
  }
  for (int i = 0; i < 3; ++i) {
    // Brings negative angles into the range from 0 to 360: -90 becomes 270.
    angles[i] = std::fmod(angles[i] + 360, 360.0f);
    if (angles[i] > 359.9999f || angles[i] < 0.0001f) angles[i] = 0;
  }
  return angles;
}

float ShortestTurn(float fromDegrees, float toDegrees) {
  const float turn = std::fmod(toDegrees - fromDegrees, 360.0f);
  // From 350 to 10 the difference of -340 becomes 20. A half turn comes out as -180 either way.
  return turn >= 180 ? turn - 360 : turn < -180 ? turn + 360 : turn;
}
