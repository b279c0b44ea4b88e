#include "Atlas.h"

#include <algorithm>

Atlas::Atlas() : image(size, size), skyline(size, 0) {}

std::optional<Atlas::Place> Atlas::Add(const Image& picture) {
  const int width = picture.width + 2 * border, height = picture.height + 2 * border;
  int left = -1, top = size - height + 1;
  for (int x = 0; x + width <= size; ++x) {
    if (x > 0 && skyline[x] == skyline[x - 1]) continue;  // one to the left is never worse
    const int row = *std::max_element(skyline.begin() + x, skyline.begin() + x + width);
    if (row < top) left = x, top = row;
  }
  if (left < 0) return std::nullopt;

  std::fill_n(skyline.begin() + left, width, top + height);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      image.At(left + x, top + y) = picture.At(std::clamp(x - border, 0, picture.width - 1),
          std::clamp(y - border, 0, picture.height - 1));
  return Place{left + border, top + border};
}

Image Atlas::Filled() const {
  Image filled = image;
  filled.height = *std::max_element(skyline.begin(), skyline.end());
  filled.pixels.resize(size_t(filled.width) * filled.height);
  return filled;
}
