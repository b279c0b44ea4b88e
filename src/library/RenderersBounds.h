#pragma once

#include "engine/Math.h"

class Camera;
class SceneObject;

// The room that an object takes with all sprites below it, so that widgets can frame it. Inactive
// ones, texts and particles don't count.
class RenderersBounds {
 public:
  // Its sides are along the world's axes, its centre counts from the object. With no sprite at all
  // its size is minus infinity.
  struct Box {
    Vec3 center{0}, size{0};
  };
  static Box MaximumBounds(const SceneObject& object);
  static Vec3 MiddlePoint(const SceneObject& object) { return MaximumBounds(object).center; }

  // What the camera shows of it, in pixels, grown about its middle.
  static Rect Calculate3DElementRectOnUI(
      const SceneObject& element, const Camera& cam, float rectMultiplier = 1);
};
