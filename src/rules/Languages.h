#pragma once

#include <string>
#include <string_view>

namespace rules {

// What a device can speak. The game asks for texts by these names.
enum class LanguageId {
  Afrikaans,
  Arabic,
  Basque,
  Belarusian,
  Bulgarian,
  Catalan,
  Chinese,
  Czech,
  Danish,
  Dutch,
  English,
  Estonian,
  Faroese,
  Finnish,
  French,
  German,
  Greek,
  Hebrew,
  Hungarian,
  Icelandic,
  Indonesian,
  Italian,
  Japanese,
  Korean,
  Latvian,
  Lithuanian,
  Norwegian,
  Polish,
  Portuguese,
  Romanian,
  Russian,
  SerboCroatian,
  Slovak,
  Slovenian,
  Spanish,
  Swedish,
  Thai,
  Turkish,
  Ukrainian,
  Vietnamese,
  ChineseSimplified,
  ChineseTraditional,
  Unknown
};

std::string_view NameOf(LanguageId language);      // "German"
std::string_view TextFileOf(LanguageId language);  // "de": its texts stand in content/texts/de.json

LanguageId LanguageOfName(std::string_view name);  // Unknown when it is none of them

// Of a device's setting, like "de", "de-AT", "zh-TW" or "nb-NO".
LanguageId LanguageOfLocale(std::string_view locale);

}  // namespace rules
