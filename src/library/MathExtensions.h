/*
 * Measures straight-line distances between points, taking an object at its world position.
 */
#pragma once

#include "engine/SceneObject.h"

class MathExtensions {
 public:
  static float DistanceTo(Vec3 a, Vec3 b) { return glm::distance(a, b); }
  static float DistanceTo(const SceneObject& object, Vec3 point) {
    return DistanceTo(object.WorldPosition(), point);
  }
};
