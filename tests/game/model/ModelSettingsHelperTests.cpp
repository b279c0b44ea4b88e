/*
 * Checks how numbers, flags and lists are read from settings that hold them as text, and which
 * value comes back when a text doesn't fit.
 */
#include "TestLog.h"
#include "model/ModelSettingsHelper.h"
#include "rules/Settings.h"

TEST_CASE("values that are stored as text alone can be read, too") {
  TestLog log;
  rules::Settings settings;
  const auto asInt = [&](const char* text) {
    settings.SetString("a", text);
    return ModelSettingsHelper::GetIntFromStringSettings(settings, "a", -7);
  };
  const auto asBool = [&](const char* text, bool def) {
    settings.SetString("a", text);
    return ModelSettingsHelper::GetBoolFromStringSettings(settings, "a", def);
  };

  CHECK(asInt("1,200") == 1200);
  CHECK_FALSE(asBool(" False ", true));
  CHECK(asBool("1", false));
  settings.SetString("a", "2.5");
  CHECK(ModelSettingsHelper::GetFloatFromStringSettings(settings, "a", 1) == 2.5f);
  CHECK(ModelSettingsHelper::GetFloatFromStringSettings(settings, "nowhere", 1) == 1);

  // Text that doesn't parse gives the caller's default and logs an error. The missing key above
  // logged none, as the list below is complete.
  CHECK(asInt("2.5") == -7);
  CHECK(asBool("2", true));
  CHECK(log.logger.TakeErrors() == std::vector<std::string>{"Couldn't parse 2.5 to int. Key: a",
                                       "Couldn't parse 2 to bool. Key: a"});

  settings.SetInt("a", 5);
  CHECK(asInt("6") == 5);  // a stored number goes first

  // Comma, semicolon and dot each split the text, and the gap between "," and ";" stays as an
  // empty entry.
  settings.SetString("a", "x,;1.2");
  CHECK(ModelSettingsHelper::GetStringListFromSettings(settings, "a") ==
        std::vector<std::string>{"x", "", "1", "2"});
}
