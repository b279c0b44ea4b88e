#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// x right, y up, z away from the viewer. A positive turn about z is counter-clockwise.
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

// Straight (not premultiplied), each part from 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  friend bool operator==(const Color&, const Color&) = default;
};

Color Mix(Color from, Color to, float fraction);

// A rectangle given by its lower left corner and its size.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  float Right() const { return x + width; }
  float Top() const { return y + height; }
  Vec2 Size() const { return {width, height}; }
  Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  bool Contains(Vec2 point) const {
    return point.x >= x && point.x < Right() && point.y >= y && point.y < Top();
  }

  friend bool operator==(const Rect&, const Rect&) = default;
};

// Angles in degrees. A rotation turns about z first, then about x, then about y.
Quat FromEuler(Vec3 degrees);
Vec3 ToEuler(const Quat& rotation);  // each angle in [0, 360)

// The difference from one angle to another on the shortest way, in [-180, 180).
float ShortestTurn(float fromDegrees, float toDegrees);
