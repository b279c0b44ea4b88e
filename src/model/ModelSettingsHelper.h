#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace rules {
class Settings;
}

// Readers that also take values which are stored as text alone. A text that can't be read is logged
// as an error, and the default counts.
class ModelSettingsHelper {
 public:
  static int GetIntFromStringSettings(
      const rules::Settings& settings, std::string_view key, int def);
  static float GetFloatFromStringSettings(
      const rules::Settings& settings, std::string_view key, float def);
  static bool GetBoolFromStringSettings(
      const rules::Settings& settings, std::string_view key, bool def);

  // Split at each comma, point, semicolon and blank: "a,;b" has an empty part in its middle.
  static std::vector<std::string> GetStringListFromSettings(
      const rules::Settings& settings, std::string_view key);
};
