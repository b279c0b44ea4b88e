#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Math.h"

// A picture in memory: four bytes a pixel (red, green, blue, straight alpha), the top row first.
struct Pixels {
  Pixels() = default;
  Pixels(int width, int height, Color fill = {0, 0, 0, 0});

  uint8_t* At(int x, int y) { return &bytes[4 * (size_t(y) * width + x)]; }
  const uint8_t* At(int x, int y) const { return &bytes[4 * (size_t(y) * width + x)]; }

  Pixels Resized(int newWidth, int newHeight) const;  // bilinear; smaller ones take the mean
  Pixels Blurred(int radius) const;                   // softly, in pixels

  int width = 0, height = 0;
  std::vector<uint8_t> bytes;
};

// Of a PNG or JPEG file. Anything else gives nothing and a warning that names `what`.
std::optional<Pixels> DecodePixels(std::string_view bytes, const std::string& what);
std::string EncodePng(const Pixels& pixels);
