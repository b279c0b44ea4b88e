/*
 * Blurs an image a few lines at a time and makes a texture of the result. FastBlur drops a run in
 * progress and clears isBackgroundReady; in each iteration BlurCO takes the mean of a copy blurred
 * along its rows and one blurred along its columns. An earlier texture stays available until the
 * new one replaces it, and only then is the flag set.
 */
#include "presentation/TextureBlur.h"

#include <algorithm>

#include "engine/Texture.h"

DESCRIBE(TextureBlur)

namespace {

// `from` and `to` give the pixels of one line. Each becomes the mean of those around it.
template <class From, class To>
void BlurLine(From from, To to, int length, int radius) {
  for (int place = 0; place < length; ++place) {
    int sums[3] = {}, count = 0;
    const auto add = [&](int i) {
      for (int part = 0; part < 3; ++part) sums[part] += from(i)[part];
      ++count;
    };
    // With radius 3, place 5 adds 5, 6, 7 and then 5, 4, 3: its own pixel counts twice, and the
    // sum is divided by 6. The radius must be at least 1, or count stays 0.
    for (int i = place; i < place + radius && i < length; ++i) add(i);
    for (int i = place; i > place - radius && i > 0; --i) add(i);

    uint8_t* pixel = to(place);
    for (int part = 0; part < 3; ++part) pixel[part] = static_cast<uint8_t>(sums[part] / count);
    pixel[3] = 255;
  }
}

void BlurRow(const Pixels& from, Pixels& to, int row, int radius) {
  BlurLine([&](int x) { return from.At(x, row); }, [&](int x) { return to.At(x, row); }, from.width,
      radius);
}

void BlurColumn(const Pixels& from, Pixels& to, int column, int radius) {
  BlurLine([&](int y) { return from.At(column, y); }, [&](int y) { return to.At(column, y); },
      from.height, radius);
}

Pixels Mean(Pixels one, const Pixels& other) {
  // The sum is an int, so two bytes of 255 don't overflow; a half is cut off.
  for (size_t i = 0; i < one.bytes.size(); ++i) one.bytes[i] = (one.bytes[i] + other.bytes[i]) / 2;
  return one;
}

}  // namespace

void TextureBlur::FastBlur(Pixels image, int radius, int iterations) {
  StopRoutines();
  isBackgroundReady = false;
  BlurCO(std::move(image), radius, iterations);
}

// Rows and columns side by side: a first stretch of rows at once, then one of each a frame.
Routine TextureBlur::BlurCO(Pixels image, int radius, int iterations) {
  constexpr int rowsAtOnce = 100;
  for (; iterations > 0; --iterations) {
    // Both passes read the untouched image, so neither depends on how far the other has come.
    Pixels across = image, down = image;
    int row = 0, column = 0;
    while (row < std::min(rowsAtOnce, image.height)) BlurRow(image, across, row++, radius);
    // With 300 rows and 200 columns, 200 rows are left after the first stretch, so an iteration
    // takes 200 frames.
    while (row < image.height || column < image.width) {
      if (row < image.height) BlurRow(image, across, row++, radius);
      if (column < image.width) BlurColumn(image, down, column++, radius);
      co_await NextFrame();
    }
    image = Mean(std::move(across), down);
  }
  tex = Texture::FromPixels(std::move(image));
  isBackgroundReady = true;
}
