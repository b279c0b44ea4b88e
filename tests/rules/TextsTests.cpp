/*
 * Checks how the stars of levels are packed into a list of 32-bit words, and how a device's locale
 * leads to a language, its name and its text file. Both have an answer for unknown input: no
 * stars, and the English texts.
 */
#include <doctest/doctest.h>

#include <tuple>

#include "rules/Languages.h"
#include "rules/LevelStars.h"

TEST_CASE("two bits hold the stars of a level") {
  std::vector<int32_t> grading;
  for (const auto& [level, stars] : {std::pair(1, 3), {2, 3}, {15, 3}, {16, 1}, {2, 2}, {40, 9}}) {
    rules::SetLevelStars(grading, level, stars);
  }
  // A level's bits start at twice its remainder by 16, in word level / 16. Level 40 is in word 2
  // at bit 16, and its 9 stars are cut to 3, giving 0x30000. Level 2 was set twice and keeps the
  // later 2.
  CHECK(grading == std::vector<int32_t>{static_cast<int32_t>(0xC000002C), 1, 0x30000});
  CHECK(rules::GetLevelStars(grading, 2) == 2);
  CHECK(rules::GetLevelStars(grading, 3) == 0);
  CHECK(rules::GetLevelStars(grading, 15) == 3);  // the word is negative
  CHECK(rules::GetLevelStars(grading, 40) == 3);
  CHECK(rules::GetLevelStars(grading, 400) == 0);
  CHECK(rules::GetLevelStars(grading, -1) == 0);
}

TEST_CASE("a device's setting says which texts to take") {
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"de", "German", "de"},
      {"de-AT", "German", "de"},
      {"nb-NO", "Norwegian", "no"},
      {"zh-TW", "ChineseTraditional", "zh-TW"},
      {"zh", "Chinese", "zh"},
      {"tlh", "Unknown", "en"},
      {"", "Unknown", "en"},
  };
  for (const auto& [locale, name, file] : cases) {
    CAPTURE(locale);
    // A region without texts of its own falls back to its language, as "de-AT" does, while "zh-TW"
    // has its own file.
    const rules::LanguageId language = rules::LanguageOfLocale(locale);
    CHECK(rules::NameOf(language) == name);
    CHECK(rules::TextFileOf(language) == file);
    CHECK(rules::LanguageOfName(name) == language);
  }
  CHECK(rules::LanguageOfName("../../secret") == rules::LanguageId::Unknown);
}
