#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>

// An empty folder that goes with all that is in it.
struct TemporaryFolder {
  TemporaryFolder() {
    std::string name = std::filesystem::temp_directory_path() / "garden-XXXXXX";
    if (!mkdtemp(name.data())) throw std::runtime_error("There is no room for temporary files");
    path = name;
  }
  ~TemporaryFolder() { std::filesystem::remove_all(path); }
  TemporaryFolder(const TemporaryFolder&) = delete;

  std::filesystem::path path;
};
