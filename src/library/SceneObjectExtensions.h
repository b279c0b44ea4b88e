#pragma once

#include "engine/SceneObject.h"

class SceneObjectExtensions {
 public:
  // By its own switch, whatever those above it say. One that has gone is not.
  static bool IsActive(Ref<SceneObject> object) { return object && object->IsActiveSelf(); }
};
