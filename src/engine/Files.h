#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The path of a file below a folder. The name may come from outside: one that would lead out of the
// folder ("..", a leading slash, a link) or that is no plain name (empty, a backslash, a NUL) is
// logged and gives nothing.
std::optional<std::filesystem::path> SafeJoin(
    const std::filesystem::path& folder, const std::string& name);

// A folder whose files are asked for by name, like "levels/pond.json". Each name goes through
// SafeJoin. Any thread may use it.
class Folder {
 public:
  Folder(std::filesystem::path path) : path(std::move(path)) {}

  bool Exists(const std::string& name) const;
  std::optional<std::string> Read(const std::string& name) const;  // nothing when it is not there

  // After a crash or a power cut the file is the old one or the new one, whole. Makes the folders
  // that it needs; only the player can read the file. False, and logged, when the disc refuses.
  bool WriteWhole(const std::string& name, std::string_view bytes) const;

  // A file, or a folder with all in it. False when it is not there.
  bool Delete(const std::string& name) const;

  // The names of all files below a subfolder, in order: List("levels", ".json").
  std::vector<std::string> List(
      const std::string& subfolder = "", std::string_view ending = "") const;

  std::filesystem::path path;
};

// Where the game's files are.
class Files {
 public:
  // Content is looked for in the order of its folders.
  Files(Folder data, std::vector<Folder> content);

  static std::filesystem::path PlatformDataFolder();

  // Content: what the game came with.
  std::optional<std::string> Read(const std::string& name) const;
  std::vector<std::string> List(const std::string& subfolder, std::string_view ending = "") const;

  Folder data;  // what the game keeps on this device
  std::vector<Folder> content;
};
