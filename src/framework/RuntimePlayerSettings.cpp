/*
 * Fetches the settings asset from content anew at each call, under one fixed name. AppVersion goes
 * through get(), so each call without the asset logs the error again.
 */
#include "framework/RuntimePlayerSettings.h"

#include "engine/App.h"
#include "engine/Log.h"

DESCRIBE(RuntimePlayerSettingsInstance, productName, bundleVersion, bundleIdentifier,
    androidBundleVersionCode, iPhoneBundleIdentifier)

RuntimePlayerSettingsInstance* RuntimePlayerSettings::get() {
  Content& content = App::State<Content>();
  // Asks Has first, so that a missing asset ends in a log line and null.
  if (content.Has<RuntimePlayerSettingsInstance>("RuntimePlayerSettings")) {
    return &content.Get<RuntimePlayerSettingsInstance>("RuntimePlayerSettings");
  }
  LogError("There's no RuntimePlayerSettings asset in Resources!");
  return nullptr;
}

std::string RuntimePlayerSettings::AppVersion() {
  const RuntimePlayerSettingsInstance* settings = get();
  return settings ? settings->bundleVersion : "";
}
