/*
 * Writes values as text and puts them into the numbered places of a debug line.
 */
#include "levels/deal/DebugText.h"

#include <charconv>

namespace deal {

std::string DebugText(int value) { return std::to_string(value); }

std::string DebugText(float value) {
  char digits[64];
  return {digits, std::to_chars(digits, digits + sizeof digits, value).ptr};
}

std::string DebugText(bool value) { return value ? "True" : "False"; }

std::string FillIn(std::string_view text, std::initializer_list<std::string> values) {
  std::string filled;
  for (size_t i = 0; i < text.size(); ++i) {
    // A place is exactly three characters. One without a value, such as {2} when two are given,
    // stays in the text, and so does a brace around anything but a digit.
    const bool isPlace = text[i] == '{' && i + 2 < text.size() && text[i + 2] == '}';
    const size_t index = isPlace ? text[i + 1] - '0' : values.size();
    if (index < values.size()) {
      filled += values.begin()[index];
      i += 2;
    } else {
      filled += text[i];
    }
  }
  return filled;
}

}  // namespace deal
