/*
 * Reads an image file into a texture and can wrap that in a picture. LoadNewSprite relies on
 * LoadTexture and passes its null on.
 */
#include "library/ImageFileLoader.h"

#include "engine/Files.h"
#include "engine/Picture.h"

std::shared_ptr<Texture> ImageFileLoader::LoadTexture(const std::filesystem::path& filePath) {
  // Folder reads by name, so the path is split here.
  const auto bytes = Folder(filePath.parent_path()).Read(filePath.filename());
  return bytes ? Texture::FromBytes(*bytes, filePath) : nullptr;
}

std::unique_ptr<Picture> ImageFileLoader::LoadNewSprite(
    const std::filesystem::path& filePath, float pixelsPerUnit) {
  const std::shared_ptr<Texture> texture = LoadTexture(filePath);
  if (!texture) return nullptr;
  std::unique_ptr<Picture> picture = Picture::Of(texture, {0, 0});
  picture->pixelsPerUnit = pixelsPerUnit;
  return picture;
}
