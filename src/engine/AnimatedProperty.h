#pragma once

#include "engine/Content.h"

class Picture;

// What clips of an animator change; docs/motion.md has the values of each.
enum class AnimatedProperty {
  position,
  angles,
  scale,
  shift,
  turn,
  zoom,  // seen from where the object stood
  color,
  alpha,
  active,
  picture
};
NAMES(AnimatedProperty, position, angles, scale, shift, turn, zoom, color, alpha, active, picture)

constexpr bool IsRelative(AnimatedProperty property) {
  return property >= AnimatedProperty::shift && property <= AnimatedProperty::zoom;
}
constexpr bool IsTurn(AnimatedProperty property) {
  return property == AnimatedProperty::angles || property == AnimatedProperty::turn;
}
// These change at their keys, the others between them.
constexpr bool IsStepped(AnimatedProperty property) {
  return property == AnimatedProperty::active || property == AnimatedProperty::picture;
}

bool Has(const SceneObject& object, AnimatedProperty property);

// As x, y, z or r, g, b, a. They throw when the object has no such property.
Vec4 GetValue(const SceneObject& object, AnimatedProperty property);
void SetValue(SceneObject& object, AnimatedProperty property, Vec4 value);
void SetPicture(SceneObject& object, Ref<Picture> picture);
