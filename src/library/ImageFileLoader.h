#pragma once

#include <filesystem>
#include <memory>

class Picture;
class Texture;

// Pictures from anywhere on the disc. Null when there is none, or it is no PNG or JPEG.
class ImageFileLoader {
 public:
  static std::shared_ptr<Texture> LoadTexture(const std::filesystem::path& filePath);
  // Its place is that of its lower left corner.
  static std::unique_ptr<Picture> LoadNewSprite(
      const std::filesystem::path& filePath, float pixelsPerUnit = 100);
};
