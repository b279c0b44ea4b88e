/*
 * Judges a player's name by its number of letters, by the at sign and by a list of forbidden
 * words.
 */
#include "liveops/NameRules.h"

#include <algorithm>
#include <sstream>

#include "engine/App.h"
#include "library/StringExtensions.h"

// Letters, of which some take several bytes.
static constexpr int longestName = 256;

// Expects a name in lower case. A word counts anywhere inside the name, and a file that can't be
// read forbids nothing.
static bool HasForbiddenWord(const std::string& name) {
  std::istringstream lines(App::Current().files.Read("profanity.txt").value_or(""));
  for (std::string word; std::getline(lines, word);) {
    if (word.ends_with('\r')) word.pop_back();
    // An empty word is found in any string, so one blank line would forbid all names.
    const bool isBlank = word.find_first_not_of(" \t") == word.npos;
    if (!isBlank && name.find(StringExtensions::ToLower(word)) != name.npos) return true;
  }
  return false;
}

bool CheckIfNameIsValid(const std::string& name) {
  // In UTF-8 the bytes that continue a letter begin with the bits 10. They are left out, so "é"
  // with its two bytes counts once.
  const auto letters = std::ranges::count_if(name, [](char byte) { return (byte & 0xC0) != 0x80; });
  return letters > 0 && letters <= longestName && name.find('@') == name.npos &&
         !HasForbiddenWord(StringExtensions::ToLower(name));
}
