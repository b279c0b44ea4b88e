/*
 * Measures the direction between two points as a turn about z.
 */
#include "library/VectorExtensionMethods.h"

float VectorExtensionMethods::CalculateAngle(Vec3 from, Vec3 to) {
  if (from == to) return 0;
  // The shortest turn from up to there.
  const Vec3 up(0, 1, 0), direction = glm::normalize(to - from);
  const Quat turn(1 + glm::dot(up, direction), glm::cross(up, direction));
  // Straight down, both 1 + dot and the cross product are 0, and such a quaternion can't be
  // normalised.
  const bool isStraightDown = glm::dot(turn, turn) < 1e-6f;
  return isStraightDown ? 180 : ToEuler(glm::normalize(turn)).z;
}
