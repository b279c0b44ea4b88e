/*
 * Cuts parts out of pictures, and reads and writes PNG files through libpng's simplified
 * interface.
 */
#include "Image.h"

#include <png.h>

#include <algorithm>
#include <stdexcept>

// The rectangle has to lie within the picture; rows are copied as they are, without clipping.
Image Image::Part(int left, int top, int width, int height) const {
  Image part(width, height);
  for (int y = 0; y < height; ++y)
    std::copy_n(&pixels[size_t(top + y) * this->width + left], width, &part.At(0, y));
  return part;
}

Image LoadPng(const std::filesystem::path& path) {
  png_image header = {};
  header.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_file(&header, path.c_str()))
    throw std::runtime_error(path.string() + ": " + header.message);

  // libpng converts whatever the file holds, such as grey or a palette, to four bytes a pixel, for
  // which `pixels` has exactly the room.
  header.format = PNG_FORMAT_RGBA;
  Image image(int(header.width), int(header.height));
  if (!png_image_finish_read(&header, nullptr, image.pixels.data(), 0, nullptr))
    throw std::runtime_error(path.string() + ": " + header.message);
  return image;
}

void SavePng(const Image& image, const std::filesystem::path& path) {
  png_image header = {};
  header.version = PNG_IMAGE_VERSION;
  header.width = image.width;
  header.height = image.height;
  header.format = PNG_FORMAT_RGBA;
  header.flags = PNG_IMAGE_FLAG_FAST;
  const std::filesystem::path unfinished = path.string() + ".new";
  if (!png_image_write_to_file(&header, unfinished.c_str(), 0, image.pixels.data(), 0, nullptr))
    throw std::runtime_error(path.string() + ": " + header.message);
  // Both names are in one folder, so the rename replaces the former file in a single step.
  std::filesystem::rename(unfinished, path);
}
