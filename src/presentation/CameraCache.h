#pragma once

#include <string>

#include "engine/Ref.h"

class Camera;

// Cameras that are asked for often. One that has gone is looked up again; one that isn't there
// reads as missing.
struct CameraCache {
  static Ref<Camera> mainCamera();
  static Ref<Camera> GetTaggedCamera(const std::string& tag);
};
