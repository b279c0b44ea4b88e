#pragma once

#include <string>
#include <string_view>
#include <vector>

class StringExtensions {
 public:
  static bool IsNullOrEmpty(std::string_view s) { return s.empty(); }
  static bool IsNOTNullOrEmpty(std::string_view s) { return !s.empty(); }

  // The bytes from one place up to, not including, another. An end behind the text leaves out its
  // last byte: who configures it counts on that.
  static std::string SubstringFromXToY(const std::string& s, int start, int end);

  // Empty parts included. An empty text has no parts.
  static std::vector<std::string> SplitToList(std::string_view s, char delimiter);

  // Letters of all languages, by rules that are the same on every device: a Turkish "i" becomes
  // "I".
  static std::string ToUpper(const std::string& text);
  static std::string ToLower(const std::string& text);
  static std::string ToTitleCase(const std::string& text);         // NASA and Friends
  static std::string ToFirstLetterUpper(const std::string& text);  // Hello. Who are you? A friend
};
