/*
 * Reads typed values that may be stored as text, and splits texts into lists. The three typed
 * readers share one path: if the table has the wanted type, or no text either, its own getter
 * answers with the default at hand. Otherwise the text goes through Parsed, which turns a failed
 * parse into the default.
 */
#include "model/ModelSettingsHelper.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

#include "engine/Log.h"
#include "library/StringExtensions.h"
#include "rules/JSONToSettings.h"

namespace {

// Only invalid_argument leads to the default. An exception of another type passes through to the
// caller.
template <class T, class Parse>
T Parsed(const std::string& text, const char* type, std::string_view key, T def, Parse parse) {
  try {
    return parse(text);
  } catch (const std::invalid_argument&) {
    LogError("Couldn't parse " + text + " to " + type + ". Key: " + std::string(key));
    return def;
  }
}

// Case and white space don't matter, even inside the word: " Tr ue" is true. Other words, and an
// empty text, throw, so that Parsed logs them and takes the default.
bool ParseSwitch(const std::string& text) {
  std::string word = StringExtensions::ToLower(text);
  // The letter is taken as unsigned char because isspace is undefined for negative values other
  // than EOF.
  std::erase_if(word, [](unsigned char letter) { return std::isspace(letter); });
  if (word == "true" || word == "1") return true;
  if (word == "false" || word == "0") return false;
  throw std::invalid_argument(text);
}

}  // namespace

int ModelSettingsHelper::GetIntFromStringSettings(
    const rules::Settings& settings, std::string_view key, int def) {
  // A stored int wins over a text under the same key; the text is parsed only when there is no
  // int.
  if (settings.HasInt(key) || !settings.HasString(key)) return settings.GetInt(key, def);
  return Parsed(settings.GetString(key), "int", key, def,
      [key](const std::string& text) { return rules::JSONToSettings::ParseInt(text, key); });
}

float ModelSettingsHelper::GetFloatFromStringSettings(
    const rules::Settings& settings, std::string_view key, float def) {
  if (settings.HasFloat(key) || !settings.HasString(key)) return settings.GetFloat(key, def);
  return Parsed(settings.GetString(key), "float", key, def, rules::JSONToSettings::ParseFloat);
}

bool ModelSettingsHelper::GetBoolFromStringSettings(
    const rules::Settings& settings, std::string_view key, bool def) {
  if (settings.HasBool(key) || !settings.HasString(key)) return settings.GetBool(key, def);
  return Parsed(settings.GetString(key), "bool", key, def, ParseSwitch);
}

std::vector<std::string> ModelSettingsHelper::GetStringListFromSettings(
    const rules::Settings& settings, std::string_view key) {
  const std::string text = settings.GetString(key);
  // Without this an empty text would give a list with one empty part.
  if (text.empty()) return {};
  std::vector<std::string> parts(1);
  for (const char letter : text) {
    if (std::string_view(",.; ").find(letter) == std::string_view::npos) {
      parts.back() += letter;
    } else {
      // A separator at the end opens a part too: "a;" gives "a" and an empty part.
      parts.emplace_back();
    }
  }
  return parts;
}
