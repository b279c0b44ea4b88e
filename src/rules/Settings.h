#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace rules {

// Values by key, in the order in which they were first stored. After a deletion the order of the
// later ones is open.
template <class T>
class SettingsTable {
 public:
  const T* Find(std::string_view key) const {
    const auto found = places.find(key);
    return found == places.end() ? nullptr : &entries[found->second].second;
  }
  void Set(std::string_view key, T value) {
    const auto found = places.find(key);
    if (found != places.end()) {
      entries[found->second].second = std::move(value);
      return;
    }
    places.emplace(key, entries.size());
    entries.emplace_back(key, std::move(value));
  }
  void Delete(std::string_view key) {
    const auto found = places.find(key);
    if (found == places.end()) return;
    const size_t place = found->second;
    places.erase(found);
    if (place + 1 < entries.size()) {
      entries[place] = std::move(entries.back());
      places.find(entries[place].first)->second = place;
    }
    entries.pop_back();
  }
  void Clear() {
    entries.clear();
    places.clear();
  }

  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }
  size_t size() const { return entries.size(); }

 private:
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  std::vector<std::pair<std::string, T>> entries;
  std::unordered_map<std::string, size_t, Hash, std::equal_to<>> places;
};

// One flat table of what the server tunes, or of a language's texts. A key may stand in several of
// its four typed tables at once: the number 5 is a text, a whole number, a fraction and "on".
// Reading never converts from one type to another.
class Settings {
 public:
  struct SerializableSettings {
    std::shared_ptr<SettingsTable<std::string>> strings;
    std::shared_ptr<SettingsTable<int>> ints;
    std::shared_ptr<SettingsTable<float>> floats;
    std::shared_ptr<SettingsTable<bool>> bools;
  };

  Settings();
  Settings(Settings&&) = default;
  Settings& operator=(Settings&&) = default;
  Settings ShallowCopy() const;

  // The record and the settings share their tables: what is set in one is seen in the other.
  SerializableSettings ToSerializableSettings() const { return tables; }
  static Settings FromSerializableSettings(SerializableSettings record);

  std::string GetString(std::string_view key, std::string_view defaultValue = "") const;
  int GetInt(std::string_view key, int defaultValue = 0) const;
  float GetFloat(std::string_view key, float defaultValue = 0) const;
  bool GetBool(std::string_view key, bool defaultValue = false) const;

  bool HasString(std::string_view key) const { return tables.strings->Find(key); }
  bool HasInt(std::string_view key) const { return tables.ints->Find(key); }
  bool HasFloat(std::string_view key) const { return tables.floats->Find(key); }
  bool HasBool(std::string_view key) const { return tables.bools->Find(key); }
  bool HasKey(std::string_view key) const;  // in any table

  void SetString(std::string_view key, std::string value);
  void SetInt(std::string_view key, int value) { tables.ints->Set(key, value); }
  void SetFloat(std::string_view key, float value) { tables.floats->Set(key, value); }
  void SetBool(std::string_view key, bool value) { tables.bools->Set(key, value); }
  void DeleteKey(std::string_view key);  // from all tables
  void ClearAll();

  const SettingsTable<std::string>& GetStrings() const { return *tables.strings; }
  const SettingsTable<int>& GetInts() const { return *tables.ints; }
  const SettingsTable<float>& GetFloats() const { return *tables.floats; }
  const SettingsTable<bool>& GetBools() const { return *tables.bools; }
  SettingsTable<std::string> GetStringsMatching(std::string_view match) const;

  void AppendSettingsFrom(const Settings& addition);        // new keys join, known ones change
  void OverrideWithSettingsFrom(const Settings& addition);  // new keys are left out

  // A line an entry: "targetFPS : 60 (int)". With words, only lines that contain an allowed and no
  // forbidden one, in any letter case. An empty list allows all, or forbids nothing.
  std::string ToString() const;
  std::string ToString(
      const std::vector<std::string>& forbidden, const std::vector<std::string>& allowed) const;
  static bool IsInArray(
      std::string_view value, const std::vector<std::string>& words, bool defaultValue);

 private:
  SerializableSettings tables;  // never null
};

}  // namespace rules
