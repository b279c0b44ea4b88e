/*
 * Translates between LanguageId, its name, the code of its text file and the locale a device
 * reports. One table serves all directions: a position in it is the numeric value of the
 * LanguageId, so an entry added to either must be added to the other at the same place. Codes that
 * devices use beyond the table are mapped separately.
 */
#include "rules/Languages.h"

#include <algorithm>
#include <array>

namespace rules {

namespace {

// One row for each LanguageId. `name` is unique, but `code` is not: "en" stands for both English
// and Unknown.
struct Language {
  std::string_view name, code;
};

// In the order of LanguageId.
constexpr std::array<Language, 43> languages = {{{"Afrikaans", "af"}, {"Arabic", "ar"},
    {"Basque", "eu"}, {"Belarusian", "be"}, {"Bulgarian", "bg"}, {"Catalan", "ca"},
    {"Chinese", "zh"}, {"Czech", "cs"}, {"Danish", "da"}, {"Dutch", "nl"}, {"English", "en"},
    {"Estonian", "et"}, {"Faroese", "fo"}, {"Finnish", "fi"}, {"French", "fr"}, {"German", "de"},
    {"Greek", "el"}, {"Hebrew", "he"}, {"Hungarian", "hu"}, {"Icelandic", "is"},
    {"Indonesian", "id"}, {"Italian", "it"}, {"Japanese", "ja"}, {"Korean", "ko"},
    {"Latvian", "lv"}, {"Lithuanian", "lt"}, {"Norwegian", "no"}, {"Polish", "pl"},
    {"Portuguese", "pt"}, {"Romanian", "ro"}, {"Russian", "ru"}, {"SerboCroatian", "sh"},
    {"Slovak", "sk"}, {"Slovenian", "sl"}, {"Spanish", "es"}, {"Swedish", "sv"}, {"Thai", "th"},
    {"Turkish", "tr"}, {"Ukrainian", "uk"}, {"Vietnamese", "vi"}, {"ChineseSimplified", "zh-CN"},
    {"ChineseTraditional", "zh-TW"}, {"Unknown", "en"}}};

// Devices tell apart what we don't.
constexpr std::array<std::pair<std::string_view, LanguageId>, 7> otherCodes = {{
    {"nb", LanguageId::Norwegian},
    {"nn", LanguageId::Norwegian},
    {"sr", LanguageId::SerboCroatian},
    {"hr", LanguageId::SerboCroatian},
    {"bs", LanguageId::SerboCroatian},
    {"zh-SG", LanguageId::ChineseSimplified},
    {"zh-HK", LanguageId::ChineseTraditional},
}};

}  // namespace

// The value is used as an index without a check, so it must be one of the enumerators.
std::string_view NameOf(LanguageId language) {
  return languages[static_cast<size_t>(language)].name;
}

std::string_view TextFileOf(LanguageId language) {
  return languages[static_cast<size_t>(language)].code;
}

// The comparison is exact: "German" is found, "german" gives Unknown.
LanguageId LanguageOfName(std::string_view name) {
  const auto found = std::ranges::find(languages, name, &Language::name);
  if (found == languages.end()) return LanguageId::Unknown;
  return static_cast<LanguageId>(found - languages.begin());
}

// Goes from the exact to the general. "zh-HK" is matched whole in `otherCodes`, before its region
// could be dropped and leave plain Chinese. "nb-NO" matches nothing whole, is cut to "nb" and then
// gives Norwegian.
LanguageId LanguageOfLocale(std::string_view locale) {
  for (const auto& [code, language] : otherCodes) {
    if (locale == code) return language;
  }
  // The first match counts, so "en" gives English and not Unknown, which comes last.
  const auto found = std::ranges::find(languages, locale, &Language::code);
  if (found != languages.end()) return static_cast<LanguageId>(found - languages.begin());

  const size_t region = locale.find('-');
  if (region == std::string_view::npos) return LanguageId::Unknown;
  // Recursion ends once no "-" is left. As the cut is made at the first one, that takes a single
  // further call.
  return LanguageOfLocale(locale.substr(0, region));
}

}  // namespace rules
