#pragma once

#include <string>

#include "engine/Content.h"

// The app's name, version and identifiers.
class RuntimePlayerSettingsInstance : public Asset {
  COMPONENT(RuntimePlayerSettingsInstance, Asset)

 public:
  std::string productName, bundleVersion, bundleIdentifier, iPhoneBundleIdentifier;
  int androidBundleVersionCode = 0;
};

class RuntimePlayerSettings {
 public:
  static RuntimePlayerSettingsInstance* get();  // null, and logged, when content has none
  static std::string AppVersion();              // "" then
};
