#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "engine/Files.h"

// Many content files in one, as they come from the content host. It is read in place and never
// unpacked: Files::AddContent(bundle), and what it holds is there. docs/downloads.md shows the
// format.
class Bundle : public ContentSource {
 public:
  // Null, and logged, when the file is torn or no bundle.
  static std::shared_ptr<const Bundle> Open(const std::filesystem::path& file);

  // All that the build has packed, for who looks at content without waiting for a host.
  static void AddAll(const std::filesystem::path& folder, Files& files);

  static std::string Pack(const std::map<std::string, std::string>& files);  // bytes by name

  ~Bundle() override;
  Bundle(const Bundle&) = delete;

  bool Exists(const std::string& name) const override { return files.contains(name); }
  std::optional<std::string> Read(const std::string& name) const override;
  std::vector<std::string> List(
      const std::string& subfolder = "", std::string_view ending = "") const override;

 private:
  struct Place {
    int64_t start, size;
  };

  explicit Bundle(const std::filesystem::path& path);  // throws a sentence
  std::string ReadBeginning(int64_t fileSize) const;
  std::string ReadAt(Place place) const;

  std::string path;
  int file;  // stays open, so that nobody can put another bundle in its place
  std::map<std::string, Place> files;
};
