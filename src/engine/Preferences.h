#pragma once

#include <future>
#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "engine/Files.h"

// Small values that the game keeps on this device, in one file that a person can read. Some are
// secrets, like the id that logs the player in: no value is ever logged.
//
// A value is there at once for whoever reads it. On the disc it is after Save, or soon after the
// frame in which it changed: the App calls SaveInBackground at each frame's end.
class Preferences {
 public:
  // Only one at a time for a folder. A file that can't be read whole is kept beside the new one.
  explicit Preferences(Folder folder);
  ~Preferences();  // saves

  // The fallback is for a key that is missing or holds another type.
  int GetInt(const std::string& key, int fallback = 0) const;
  float GetFloat(const std::string& key, float fallback = 0) const;
  std::string GetString(const std::string& key, const std::string& fallback = "") const;

  void SetInt(const std::string& key, int value);
  void SetFloat(const std::string& key, float value);
  void SetString(const std::string& key, const std::string& value);

  bool HasKey(const std::string& key) const;
  void DeleteKey(const std::string& key);
  void DeleteAll(std::string_view beginning = "");  // all, or those whose keys begin so

  void Save();              // returns when the disc has it: for pause, quit and purchases
  void SaveInBackground();  // costs nothing when nothing changed

 private:
  using Value = std::variant<int, float, std::string>;

  template <class T>
  T Get(const std::string& key, const T& fallback) const;
  void Set(const std::string& key, Value value);

  std::string AsText() const;
  void Load();
  void KeepDamagedFile();

  Folder folder;
  std::map<std::string, Value> values;
  bool changed = false;
  std::future<bool> writing;
};
