/*
 * Cuts, splits and re-cases text. Cutting and splitting count bytes, so a cut can fall inside a
 * letter of several bytes. The case methods decode UTF-8 into ICU's UTF-16 strings, step through
 * those by whole code points where they go letter by letter, and encode the result again through
 * ToUtf8.
 */
#include "library/StringExtensions.h"

#include <unicode/locid.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <stdexcept>

namespace {

std::string ToUtf8(const icu::UnicodeString& text) {
  std::string utf8;
  return text.toUTF8String(utf8);
}

// Apostrophes and combining marks don't end a word, so the t of "don't" isn't taken for the start
// of a new one. A hyphen does end it.
bool IsPartOfWord(UChar32 letter) {
  return u_isalnum(letter) || letter == '\'' || letter == u'’' ||
         u_charType(letter) == U_NON_SPACING_MARK;
}

}  // namespace

// Of "hello", 1 to 3 gives "el", and 1 to 9 is cut to 1 to 4 and gives "ell". A start at or behind
// the end of the text gives an empty text before the end is looked at; a negative start, or an end
// before the start, throws.
std::string StringExtensions::SubstringFromXToY(const std::string& s, int start, int end) {
  const int length = static_cast<int>(s.size());
  if (length <= start) return "";
  const int stop = std::min(end, length - 1);
  if (start < 0 || stop < start) throw std::out_of_range("A text can't end before its start");
  return s.substr(start, stop - start);
}

std::vector<std::string> StringExtensions::SplitToList(std::string_view s, char delimiter) {
  std::vector<std::string> parts;
  if (s.empty()) return parts;
  // The view shrinks past each delimiter, and what remains after the last one is added below:
  // "a,,b," gives "a", "", "b" and "".
  for (size_t end; (end = s.find(delimiter)) != s.npos; s.remove_prefix(end + 1)) {
    parts.emplace_back(s.substr(0, end));
  }
  parts.emplace_back(s);
  return parts;
}

std::string StringExtensions::ToUpper(const std::string& text) {
  return ToUtf8(icu::UnicodeString::fromUTF8(text).toUpper(icu::Locale::getRoot()));
}

std::string StringExtensions::ToLower(const std::string& text) {
  return ToUtf8(icu::UnicodeString::fromUTF8(text).toLower(icu::Locale::getRoot()));
}

std::string StringExtensions::ToTitleCase(const std::string& text) {
  const icu::UnicodeString letters = icu::UnicodeString::fromUTF8(text);
  icu::UnicodeString title;
  // Each round takes a run of word letters or, where there is none, copies one other character, so
  // start moves on every time.
  for (int start = 0, end; start < letters.length(); start = end) {
    end = start;
    while (end < letters.length() && IsPartOfWord(letters.char32At(end))) {
      end = letters.moveIndex32(end, 1);
    }
    const icu::UnicodeString word(letters, start, end - start);
    if (word.isEmpty()) {
      title.append(letters.char32At(start));
      end = letters.moveIndex32(start, 1);
    } else if (word == icu::UnicodeString(word).toUpper(icu::Locale::getRoot())) {
      title.append(word);  // an abbreviation
    } else {
      const int second = word.moveIndex32(0, 1);
      title.append(u_totitle(word.char32At(0)));
      title.append(icu::UnicodeString(word, second).toLower(icu::Locale::getRoot()));
    }
  }
  return ToUtf8(title);
}

std::string StringExtensions::ToFirstLetterUpper(const std::string& text) {
  icu::UnicodeString sentence = icu::UnicodeString::fromUTF8(text);
  sentence.toLower(icu::Locale::getRoot());

  bool beginsSentence = true;
  bool ended = false;  // by a mark that only a blank may follow
  for (int at = 0; at < sentence.length(); at = sentence.moveIndex32(at, 1)) {
    const UChar32 letter = sentence.char32At(at);
    if (beginsSentence) sentence.replace(at, U16_LENGTH(letter), u_toupper(letter));
    // The mark and the blank must be neighbours: in "hi. you" the dot sets ended, the blank turns
    // that into beginsSentence, and the y is raised. In "3.5 m" nothing is.
    beginsSentence = ended && letter == ' ';
    ended = letter == '.' || letter == '?' || letter == '!';
  }
  return ToUtf8(sentence);
}
