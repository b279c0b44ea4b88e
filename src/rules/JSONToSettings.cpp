/*
 * Turns the members of a JSON object into typed settings by trying to read the text of each as a
 * whole number, a number and a switch. ReadNumber does the reading for all numbers;
 * ReadWholeNumber narrows its result, and the public Parse methods put an exception or a default
 * on top. What fits no type is still kept as a string.
 */
#include "rules/JSONToSettings.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <optional>
#include <stdexcept>
#include <tuple>

#include "rules/Json.h"

namespace rules {

namespace {

std::string_view Trim(std::string_view text) {
  constexpr const char* blanks = " \t\r\n\f\v";
  const size_t first = text.find_first_not_of(blanks);
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }

// Blanks around it, a sign, "," between groups of digits, a fraction and an exponent are allowed.
std::optional<double> ReadNumber(std::string_view text) {
  // Traced for " -1,200.5 ": trimmed to "-1,200.5", the sign taken off, the comma removed,
  // "1200.5" read and the sign put back.
  text = Trim(text);
  const bool isNegative = text.starts_with('-');
  if (isNegative || text.starts_with('+')) text.remove_prefix(1);

  const size_t firstDigit = text.starts_with('.') ? 1 : 0;
  // from_chars would also take "inf", "nan" or a second minus, so a digit has to come first, or a
  // point and then a digit.
  if (firstDigit >= text.size() || !IsDigit(text[firstDigit])) return {};

  std::string digits(text);
  // Only commas before the point are removed. Without a point `point` is the end, and the whole
  // text is searched. A comma in the fraction stays, stops from_chars early and so makes the text
  // no number.
  const auto point = std::ranges::find(digits, '.');
  const auto groupsEnd = std::remove(digits.begin(), point, ',');
  digits.erase(groupsEnd, point);

  double value = 0;
  const char* end = digits.data() + digits.size();
  const auto result = std::from_chars(digits.data(), end, value);
  // Text left over, as in "12 coins", or a value too large for a double means no number.
  if (result.ec != std::errc() || result.ptr != end) return {};
  return isNegative ? -value : value;
}

std::optional<int> ReadWholeNumber(std::string_view text) {
  const std::optional<double> number = ReadNumber(text);
  if (!number || *number != std::trunc(*number)) return {};
  // The range is checked before the cast, which is undefined for a double that doesn't fit an int.
  if (*number < std::numeric_limits<int>::min() || *number > std::numeric_limits<int>::max()) {
    return {};
  }
  return static_cast<int>(*number);
}

// Stricter than ReadWholeNumber: "1e3" and "1,200" are whole numbers there but not plain ones, as
// only digits may follow the sign. The last condition refuses digits that exceed an int.
bool IsPlainWholeNumber(std::string_view text) {
  text = Trim(text);
  if (text.starts_with('-') || text.starts_with('+')) text.remove_prefix(1);
  return !text.empty() && std::ranges::all_of(text, IsDigit) && ReadWholeNumber(text);
}

// Ignores case for `word`, which must consist of small ASCII letters: the capital is computed from
// each of them.
bool IsWord(std::string_view text, std::string_view word) {
  return std::ranges::equal(Trim(text), word,
      [](char letter, char wanted) { return letter == wanted || letter == wanted - 'a' + 'A'; });
}

const char* NameOf(Json::Kind kind) {
  switch (kind) {
    case Json::Kind::Null: return "null";
    case Json::Kind::Text: return "text";
    case Json::Kind::Whole: return "whole number";
    case Json::Kind::Fraction: return "fractional number";
    case Json::Kind::Bool: return "boolean";
    case Json::Kind::List: return "list";
    case Json::Kind::Object: return "object";
  }
  return "";
}

// A line for the value, and for a list one more with its length and those of its elements.
std::string TroubleshootJsonResultData(const Json& value, const std::string& prefix) {
  // Recursive: each level of nested lists adds " -" to the prefix, so the depth of an element
  // shows in its line.
  std::string lines = "\n" + prefix + " data type: " + NameOf(value.kind) + " value: " + value.text;
  if (value.kind != Json::Kind::List) return lines;
  lines += "\n" + prefix + " it's a list with length: " + std::to_string(value.members.size());
  for (const Json& element : value.members) {
    lines += TroubleshootJsonResultData(element, prefix + " -");
  }
  return lines;
}

}  // namespace

Settings JSONToSettings::ParseTwoStepsSettings(const Json& document) {
  if (document.kind != Json::Kind::Object) {
    throw std::invalid_argument(
        "Tried to parse invalid JSON: main element isn't Dictionary<string,object>! It's " +
        document.text + " / type: " + NameOf(document.kind) +
        TroubleshootJsonResultData(document, ""));
  }
  Settings settings;
  for (const Json& value : document.members) {
    // A null leaves no trace, not even a string, so that readers get their default.
    if (value.kind == Json::Kind::Null) continue;
    const auto& [key, text] = std::tie(value.key, value.text);
    // The check comes first so that ParseInt can't throw here. "1" is stored as int, float, bool
    // and string; "0" as all but the bool; "0.5" as float and string; "True" as bool and string. A
    // list leaves only the string "list".
    if (IsPlainWholeNumber(text)) settings.SetInt(key, ParseInt(text, key));
    if (ReadNumber(text)) settings.SetFloat(key, ParseFloat(text));
    if (ParseBool(text)) settings.SetBool(key, true);
    settings.SetString(key, text);
  }
  return settings;
}

int JSONToSettings::ParseInt(std::string_view text, std::string_view key) {
  if (const std::optional<int> number = ReadWholeNumber(text)) return *number;
  throw std::invalid_argument(
      "Couldn't convert " + std::string(text) + " to int! " + std::string(key));
}

float JSONToSettings::ParseFloat(std::string_view text) {
  if (const std::optional<double> number = ReadNumber(text)) return static_cast<float>(*number);
  throw std::invalid_argument("Couldn't convert " + std::string(text) + " to float!");
}

bool JSONToSettings::ParseBool(std::string_view text) {
  // Any whole number but 0 is true, "2" and "1e3" too. "0.5" is not whole and counts as false,
  // like any other text.
  return IsWord(text, "true") || ReadWholeNumber(text).value_or(0) != 0;
}

}  // namespace rules
