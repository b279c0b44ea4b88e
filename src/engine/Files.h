#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The path of a file below a folder. The name may come from outside: one that would lead out of the
// folder ("..", a leading slash, a link) or that is no plain name (empty, a backslash, a NUL) is
// logged and gives nothing.
std::optional<std::filesystem::path> SafeJoin(
    const std::filesystem::path& folder, const std::string& name);

// Where content files come from, by names like "levels/pond.json": a folder, or a Bundle. Any
// thread may read it.
class ContentSource {
 public:
  virtual ~ContentSource() = default;

  virtual bool Exists(const std::string& name) const = 0;
  virtual std::optional<std::string> Read(const std::string& name) const = 0;  // nothing: not there

  // The names of all files below a subfolder, in order: List("levels", ".json").
  virtual std::vector<std::string> List(
      const std::string& subfolder = "", std::string_view ending = "") const = 0;

  // For libraries that open files themselves. Nothing when it is no file of its own.
  virtual std::optional<std::filesystem::path> PathOf(const std::string& name) const { return {}; }
};

// Each name goes through SafeJoin.
class Folder : public ContentSource {
 public:
  Folder(std::filesystem::path path) : path(std::move(path)) {}

  bool Exists(const std::string& name) const override;
  std::optional<std::string> Read(const std::string& name) const override;
  std::vector<std::string> List(
      const std::string& subfolder = "", std::string_view ending = "") const override;
  std::optional<std::filesystem::path> PathOf(const std::string& name) const override;

  // After a crash or a power cut the file is the old one or the new one, whole. Makes the folders
  // that it needs; only the player can read the file. False, and logged, when the disc refuses.
  bool WriteWhole(const std::string& name, std::string_view bytes) const;

  // A file, or a folder with all in it. False when it is not there.
  bool Delete(const std::string& name) const;

  std::filesystem::path path;
};

// Where the game's files are: what it keeps on this device, and its content.
class Files {
 public:
  using Source = std::shared_ptr<const ContentSource>;

  Files(Folder data, const std::vector<Folder>& content);

  static std::filesystem::path PlatformDataFolder();

  // The one way in for what arrives while the game runs: from now on its templates, assets,
  // pictures, sounds, fonts and texts are there by their names. It can add things but not replace
  // them, since the first source that has a name is asked.
  void AddContent(Source source);

  bool Exists(const std::string& name) const;
  std::optional<std::string> Read(const std::string& name) const;
  std::vector<std::string> List(const std::string& subfolder, std::string_view ending = "") const;
  std::optional<std::filesystem::path> PathOf(const std::string& name) const;

  // In the order in which they are asked. It only ever grows, at its end.
  const std::vector<Source>& Content() const { return content; }

  Folder data;

 private:
  std::vector<Source> content;
};
