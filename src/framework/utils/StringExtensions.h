#pragma once

#include <string>

// Letters of all languages, by rules that are the same on every device: a Turkish "i" becomes "I".
class StringExtensions {
 public:
  static std::string ToUpper(const std::string& text);
  static std::string ToLower(const std::string& text);
  static std::string ToTitleCase(const std::string& text);         // NASA and Friends
  static std::string ToFirstLetterUpper(const std::string& text);  // Hello. Who are you? A friend
};
