#include "Atlas.h"

#include <algorithm>

Atlas::Atlas() : image(size, size), skyline(size, 0) {}

namespace {

// Pictures stand 4 pixels apart, or 8 and so on. So each looks the same wherever it stands, also at
// half and a quarter of its size, and a new one changes none of the others.
int Spaced(int length) { return (length + 2 * Atlas::border + 3) / 4 * 4; }

}  // namespace

std::optional<Atlas::Place> Atlas::Add(const Image& picture) {
  const int width = Spaced(picture.width), height = Spaced(picture.height);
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
