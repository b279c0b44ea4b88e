#pragma once

#include <string>
#include <string_view>

#include "engine/Particles.h"
#include "framework/RuntimePlayerSettings.h"

// Questions that the engine's versions answer in their own ways.
class VersionDependend {
 public:
  static std::string applicationBundleIdentifier() {
    const auto* settings = RuntimePlayerSettings::get();
    return settings ? settings->bundleIdentifier : "";
  }
  static float GetParticleSystemDuration(const Particles& particles) { return particles.duration; }
  static Ref<SceneObject> FindTransform(SceneObject& t, std::string_view childName) {
    return t.At(childName);  // null when there is none
  }
};
