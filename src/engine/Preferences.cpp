/*
 * Keeps typed values in a map and mirrors them to one JSON file. The constructor reads the file;
 * setters and deletions touch only the map and raise the changed flag; the two ways of saving turn
 * the whole map into text and write it if the flag is up. A write in the background leaves its
 * result in a future, which Save collects.
 */
#include "engine/Preferences.h"

#include <charconv>
#include <chrono>
#include <cmath>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <utility>

#include "engine/Log.h"

namespace {

const std::string preferencesFile = "preferences.json";

// 0.1f is 0.100000001490116 as a double; the file shall say 0.1.
double Shortest(float value) {
  char text[32];
  // Without a precision, to_chars gives the fewest digits that lead back to the same float.
  const auto end = std::to_chars(text, text + sizeof text, value).ptr;
  double shortest = 0;
  std::from_chars(text, end, shortest);
  return shortest;
}

bool IsInt(const nlohmann::json& value) {
  // Unsigned numbers count as integers too, so they go first: read as int64, 18446744073709551615
  // would turn into -1 and pass.
  if (value.is_number_unsigned()) return std::in_range<int>(value.get<std::uint64_t>());
  return value.is_number_integer() && std::in_range<int>(value.get<std::int64_t>());
}

}  // namespace

Preferences::Preferences(Folder folder) : folder(std::move(folder)) { Load(); }

Preferences::~Preferences() { Save(); }

int Preferences::GetInt(const std::string& key, int fallback) const { return Get(key, fallback); }

float Preferences::GetFloat(const std::string& key, float fallback) const {
  return Get(key, fallback);
}

std::string Preferences::GetString(const std::string& key, const std::string& fallback) const {
  return Get(key, fallback);
}

void Preferences::SetInt(const std::string& key, int value) { Set(key, value); }

void Preferences::SetFloat(const std::string& key, float value) {
  if (!std::isfinite(value)) throw std::invalid_argument("The preference " + key + " is no number");
  Set(key, value);
}

void Preferences::SetString(const std::string& key, const std::string& value) { Set(key, value); }

bool Preferences::HasKey(const std::string& key) const { return values.contains(key); }

void Preferences::DeleteKey(const std::string& key) {
  if (values.erase(key)) changed = true;
}

void Preferences::DeleteAll(std::string_view beginning) {
  const auto begins = [&](const auto& value) { return value.first.starts_with(beginning); };
  if (std::erase_if(values, begins)) changed = true;
}

void Preferences::Save() {
  // Waits for a write still running and empties the future. If that write failed, the file is
  // written again even though nothing has changed since.
  const bool written = !writing.valid() || writing.get();
  if (changed || !written) changed = !folder.WriteWhole(preferencesFile, AsText());
}

void Preferences::SaveInBackground() {
  // Waiting zero seconds only asks. While a write runs, changed stays set, so a later call brings
  // the new values to the disc.
  const bool busy =
      writing.valid() && writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
  if (!changed || busy) return;

  // The task owns copies of the folder and the text, so the map may change while it writes.
  const auto write = [folder = folder, text = AsText(), logger = Logger::Current()] {
    Logger::MakeCurrent(logger);
    return folder.WriteWhole(preferencesFile, text);
  };
  // The policy is needed: a deferred task would never be ready, and busy would stay true.
  writing = std::async(std::launch::async, write);
  changed = false;
}

template <class T>
T Preferences::Get(const std::string& key, const T& fallback) const {
  const auto found = values.find(key);
  const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
  return value ? *value : fallback;
}

void Preferences::Set(const std::string& key, Value value) {
  // An existing value is left alone here, so that it can be compared. The type counts: an int 1
  // set over a float 1 is a change.
  const auto [place, isNew] = values.try_emplace(key, value);
  if (!isNew && place->second == value) return;
  place->second = std::move(value);
  changed = true;
}

std::string Preferences::AsText() const {
  nlohmann::json json = nlohmann::json::object();
  for (const auto& [key, value] : values) {
    std::visit([&](const auto& value) { json[key] = value; }, value);
    if (const float* number = std::get_if<float>(&value)) json[key] = Shortest(*number);
  }
  // Bytes that are no text would end the writing for good; they become question marks.
  return json.dump(2, ' ', false, nlohmann::json::error_handler_t::replace) + "\n";
}

void Preferences::Load() {
  if (!folder.Exists(preferencesFile)) return;

  // The reader's own errors quote the text around the fault, which may be a secret.
  const auto json =
      nlohmann::json::parse(folder.Read(preferencesFile).value_or(""), nullptr, false);
  // Text that can't be parsed gives a discarded value, which is no object either.
  if (!json.is_object()) return KeepDamagedFile();

  bool whole = true;
  for (const auto& [key, value] : json.items()) {
    if (value.is_string()) {
      values[key] = value.get<std::string>();
    } else if (value.is_number_float() && std::isfinite(value.get<float>())) {
      values[key] = value.get<float>();
    } else if (IsInt(value)) {
      values[key] = value.get<int>();
    } else {
      whole = false;
    }
  }
  if (!whole) KeepDamagedFile();
}

void Preferences::KeepDamagedFile() {
  std::string name;
  int number = 1;
  // Counts up to the first free name, so files kept earlier are not replaced.
  do {
    name = "preferences.damaged-" + std::to_string(number++) + ".json";
  } while (folder.Exists(name));

  std::error_code failure;
  std::filesystem::rename(folder.path / preferencesFile, folder.path / name, failure);
  LogError("The preferences were damaged. What could be read is kept, the old file is now " + name);
  // Load fills the map without Set, so the flag is raised by hand; else Save would write nothing.
  changed = true;
  Save();
}
