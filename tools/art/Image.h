#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

// Pixels as PNG files store them: red, green, blue, alpha, the colour not multiplied by alpha.
struct Image {
  int width = 0, height = 0;
  std::vector<uint32_t> pixels;  // row by row from the top

  Image() = default;
  Image(int width, int height) : width(width), height(height), pixels(size_t(width) * height) {}

  uint32_t& At(int x, int y) { return pixels[size_t(y) * width + x]; }
  uint32_t At(int x, int y) const { return pixels[size_t(y) * width + x]; }

  Image Part(int left, int top, int width, int height) const;
};

Image LoadPng(const std::filesystem::path& path);
// Who reads the file meanwhile finds the former one or this one, whole.
void SavePng(const Image& image, const std::filesystem::path& path);
