/*
 * Keeps settings in four tables, one for each type: string, int, float and bool. A key may stand
 * in several of them with unrelated values, and a getter looks only into the table of its own
 * type, without converting from another. Copying, merging and listing are done table by table with
 * the templates at the top, while ToString with filters works on the finished listing.
 */
#include "rules/Settings.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <charconv>

namespace rules {

namespace {

std::string ToText(const std::string& value) { return value; }
std::string ToText(int value) { return std::to_string(value); }
std::string ToText(bool value) { return value ? "True" : "False"; }
std::string ToText(float value) {  // 0.25, 100000, 1E+20
  // From 10'000'000 on, seven digits are too few and the exponent appears: 1234567 stays as it is,
  // 10'000'000 becomes 1E+07.
  constexpr int digits = 7;
  std::array<char, 32> text;
  const auto [end, error] = std::to_chars(
      text.data(), text.data() + text.size(), value, std::chars_format::general, digits);
  std::replace(text.data(), end, 'e', 'E');
  return {text.data(), end};
}

template <class T>
void AppendLines(std::string& listing, const SettingsTable<T>& table, const char* type) {
  for (const auto& [key, value] : table) {
    listing += key + " : " + ToText(value) + " (" + type + ")\n";
  }
}

// Adds the entries of `addition` and replaces those with the same key.
template <class T>
void Append(SettingsTable<T>& table, const SettingsTable<T>& addition) {
  for (const auto& [key, value] : addition) table.Set(key, value);
}

// Changes only keys that the table has already: {a: 1} overridden with {a: 2, b: 3} becomes {a:
// 2}.
template <class T>
void Override(SettingsTable<T>& table, const SettingsTable<T>& addition) {
  // Walks over a copy, because Set changes the table itself.
  for (const auto& [key, value] : SettingsTable<T>(table)) {
    if (const T* newValue = addition.Find(key)) table.Set(key, *newValue);
  }
}

template <class T>
T Get(const SettingsTable<T>& table, std::string_view key, T defaultValue) {
  const T* value = table.Find(key);
  return value ? *value : defaultValue;
}

std::string ToUpper(std::string_view text) {
  std::string upper(text);
  // The letter is taken as unsigned char, since toupper is undefined for negative values such as
  // the bytes of UTF-8 text may have.
  std::ranges::transform(
      upper, upper.begin(), [](unsigned char letter) { return std::toupper(letter); });
  return upper;
}

}  // namespace

// The tables are there from the start, as the methods use them without checking for null.
Settings::Settings()
    : tables{std::make_shared<SettingsTable<std::string>>(), std::make_shared<SettingsTable<int>>(),
          std::make_shared<SettingsTable<float>>(), std::make_shared<SettingsTable<bool>>()} {}

// The copy has tables of its own, filled entry by entry, so later changes to one side don't show
// in the other.
Settings Settings::ShallowCopy() const {
  Settings copy;
  copy.AppendSettingsFrom(*this);
  return copy;
}

// Takes over the tables of the record in place of the empty ones. All four must be there, for the
// reason given at the constructor.
Settings Settings::FromSerializableSettings(SerializableSettings record) {
  Settings settings;
  settings.tables = std::move(record);
  return settings;
}

std::string Settings::GetString(std::string_view key, std::string_view defaultValue) const {
  const std::string* value = tables.strings->Find(key);
  return value ? *value : std::string(defaultValue);
}
// A key that exists only as a float or a string gives the default here.
int Settings::GetInt(std::string_view key, int defaultValue) const {
  return Get(*tables.ints, key, defaultValue);
}
float Settings::GetFloat(std::string_view key, float defaultValue) const {
  return Get(*tables.floats, key, defaultValue);
}
bool Settings::GetBool(std::string_view key, bool defaultValue) const {
  return Get(*tables.bools, key, defaultValue);
}

bool Settings::HasKey(std::string_view key) const {
  return HasString(key) || HasInt(key) || HasFloat(key) || HasBool(key);
}

// Touches the strings only. An int stored under the same key keeps its old value.
void Settings::SetString(std::string_view key, std::string value) {
  tables.strings->Set(key, std::move(value));
}

// Clears the key under every type, so that HasKey is false afterwards.
void Settings::DeleteKey(std::string_view key) {
  tables.strings->Delete(key);
  tables.ints->Delete(key);
  tables.floats->Delete(key);
  tables.bools->Delete(key);
}

void Settings::ClearAll() {
  tables.strings->Clear();
  tables.ints->Clear();
  tables.floats->Clear();
  tables.bools->Clear();
}

// Looks for `match` anywhere in the key, and case counts. An empty `match` takes every string.
SettingsTable<std::string> Settings::GetStringsMatching(std::string_view match) const {
  SettingsTable<std::string> matching;
  for (const auto& [key, value] : *tables.strings) {
    if (key.find(match) != std::string::npos) matching.Set(key, value);
  }
  return matching;
}

void Settings::AppendSettingsFrom(const Settings& addition) {
  Append(*tables.strings, *addition.tables.strings);
  Append(*tables.ints, *addition.tables.ints);
  Append(*tables.floats, *addition.tables.floats);
  Append(*tables.bools, *addition.tables.bools);
}

// Works within each type: a key that is an int here and only a float in `addition` stays as it is.
void Settings::OverrideWithSettingsFrom(const Settings& addition) {
  Override(*tables.strings, *addition.tables.strings);
  Override(*tables.ints, *addition.tables.ints);
  Override(*tables.floats, *addition.tables.floats);
  Override(*tables.bools, *addition.tables.bools);
}

std::string Settings::ToString() const {
  std::string listing;
  AppendLines(listing, *tables.strings, "string");
  AppendLines(listing, *tables.ints, "int");
  AppendLines(listing, *tables.floats, "float");
  AppendLines(listing, *tables.bools, "bool");
  return listing;
}

// A line is kept when no forbidden word occurs in it and some allowed word does; forbidden words
// win. Empty lists forbid nothing and allow everything. The words are sought in the whole line, so
// they can match the value or the type as well as the key: "(int)" picks all ints.
std::string Settings::ToString(
    const std::vector<std::string>& forbidden, const std::vector<std::string>& allowed) const {
  const std::string listing = ToString();
  std::string chosen;
  for (size_t start = 0; start < listing.size();) {
    // Always found, because each entry of the listing ends in a line break. A string value with a
    // break inside is filtered as separate lines.
    const size_t end = listing.find('\n', start);
    const std::string_view line(listing.data() + start, end - start);
    if (!IsInArray(line, forbidden, false) && IsInArray(line, allowed, true)) {
      if (!chosen.empty()) chosen += '\n';
      chosen += line;
    }
    start = end + 1;
  }
  return chosen;
}

// Whether one of the words occurs in `value`, regardless of case. `defaultValue` is the answer for
// an empty list, which is how the caller gives its two lists opposite meanings when they are
// empty.
bool Settings::IsInArray(
    std::string_view value, const std::vector<std::string>& words, bool defaultValue) {
  if (words.empty()) return defaultValue;
  const std::string upper = ToUpper(value);
  return std::ranges::any_of(words,
      [&](const std::string& word) { return upper.find(ToUpper(word)) != std::string::npos; });
}

}  // namespace rules
