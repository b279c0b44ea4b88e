#pragma once

#include <string_view>

#include "rules/Settings.h"

namespace rules {

struct Json;

// Stores each value of a JSON object under every type that its text can be read as. So switches are
// written 1 and 0: `true` is no whole number, and nothing stores "off", it is the lack of "on".
// Lists and inner objects are not looked into.
class JSONToSettings {
 public:
  static Settings ParseTwoStepsSettings(const Json& document);  // throws when it is no object

  // Numbers are written as in "-1,200.5" or "1e3", whatever the device's language is. The first two
  // throw std::invalid_argument when the text is no such number.
  static int ParseInt(std::string_view text, std::string_view key);
  static float ParseFloat(std::string_view text);
  static bool ParseBool(std::string_view text);
};

}  // namespace rules
