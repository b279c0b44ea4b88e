#pragma once

#include <filesystem>

class FileExtensions {
 public:
  // The folder in which the file is to lie, with those above it.
  static void CreateDirectoryIfNotExists(const std::filesystem::path& filePath) {
    if (filePath.has_parent_path()) std::filesystem::create_directories(filePath.parent_path());
  }
};
