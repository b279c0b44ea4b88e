/*
 * Decodes PNG and JPEG files into RGBA bytes, scales and blurs them, and encodes them as PNG.
 * Wherever pixels are mixed, colours are weighted by their alpha, so the hidden colour of
 * transparent pixels doesn't bleed into visible ones. The decoders throw on failure, and
 * DecodePixels turns that into a warning and an empty result, while EncodePng lets its exception
 * reach the caller.
 */
#include "engine/Pixels.h"

#include <SDL_image.h>
#include <png.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>

#include "engine/Log.h"

namespace {

constexpr int longestSide = 8192;  // what graphics cards take

// Sums of whole pixels lose nothing and need no rounding in between.
struct Sum {
  uint32_t red = 0, green = 0, blue = 0, alpha = 0;

  // A sign of -1 takes a pixel out again. The unsigned sums wrap around, so the subtraction is
  // exact as long as the true sum fits. One pixel adds at most 255 * 255 = 65025, which leaves
  // room for about 66,000 pixels.
  void Add(const uint8_t* pixel, int sign) {
    red += sign * pixel[0] * pixel[3];
    green += sign * pixel[1] * pixel[3];
    blue += sign * pixel[2] * pixel[3];
    alpha += sign * pixel[3];
  }
  void Mean(uint32_t count, uint8_t* pixel) const {
    // At least 1, so that wholly transparent pixels give black instead of a division by zero.
    // Adding half the divisor rounds to the nearest: one opaque red pixel and three clear ones
    // give red 65025 / 255 = 255 and alpha (255 + 2) / 4 = 64.
    const uint32_t weight = std::max(alpha, 1u);
    pixel[0] = (red + weight / 2) / weight;
    pixel[1] = (green + weight / 2) / weight;
    pixel[2] = (blue + weight / 2) / weight;
    pixel[3] = (alpha + count / 2) / count;
  }
};

// The mean of the pixels up to `radius` away, along one line of an image. `step`: bytes from one to
// the next.
void BlurLine(const uint8_t* from, uint8_t* to, int count, size_t step, int radius) {
  // A window slides along the line, so the cost of a pixel doesn't depend on the radius. Beyond
  // the ends the edge pixel repeats: with a radius of 1 the first window is 0, 0, 1 and the next
  // 0, 1, 2. Pixels behind the current one are read again when they leave the window, so `from`
  // and `to` must not overlap.
  Sum sum;
  const auto at = [&](int i) { return from + step * std::clamp(i, 0, count - 1); };
  for (int i = -radius; i <= radius; ++i) sum.Add(at(i), 1);
  for (int i = 0; i < count; ++i) {
    sum.Mean(2 * radius + 1, to + step * i);
    sum.Add(at(i + radius + 1), 1);
    sum.Add(at(i - radius), -1);
  }
}

Pixels EmptyFor(int width, int height) {
  // Tested before the memory for the pixels is taken.
  if (std::max(width, height) > longestSide) throw std::runtime_error("it is too large");
  return Pixels(width, height);
}

// Most and the largest of what is read: it goes straight to its place.
Pixels DecodePng(std::string_view bytes) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  // Frees what libpng holds on every way out, also when a check throws.
  const std::unique_ptr<png_image, void (*)(png_image*)> freed(&image, png_image_free);
  const auto check = [&image](int succeeded) {
    if (!succeeded) throw std::runtime_error(image.message);
  };
  check(png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()));
  image.format = PNG_FORMAT_RGBA;
  // Without this flag libpng takes 16-bit files that don't state their encoding as linear light,
  // and they would come out with other brightness.
  image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;  // as all others see them
  Pixels pixels = EmptyFor(image.width, image.height);
  check(png_image_finish_read(&image, nullptr, pixels.bytes.data(), 0, nullptr));
  return pixels;
}

Pixels DecodeJpeg(std::string_view bytes) {
  SDL_RWops* stream = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> decoded(
      IMG_LoadJPG_RW(stream), SDL_FreeSurface);
  // The surface has its own pixels by now, so the stream can go whether or not decoding worked.
  SDL_RWclose(stream);
  if (!decoded) throw std::runtime_error(IMG_GetError());
  Pixels pixels = EmptyFor(decoded->w, decoded->h);
  // Rows of the surface may be padded, hence its own pitch. Those of the target follow each other
  // directly, four bytes a pixel.
  if (SDL_ConvertPixels(decoded->w, decoded->h, decoded->format->format, decoded->pixels,
          decoded->pitch, SDL_PIXELFORMAT_RGBA32, pixels.bytes.data(), 4 * pixels.width) != 0) {
    throw std::runtime_error(SDL_GetError());
  }
  return pixels;
}

}  // namespace

Pixels::Pixels(int width, int height, Color fill)
    : width(width), height(height), bytes(size_t(width) * height * 4) {
  // The vector starts out as zeros, which is this colour already.
  if (fill == Color{0, 0, 0, 0}) return;
  const float parts[] = {fill.r, fill.g, fill.b, fill.a};
  uint8_t pixel[4];
  for (int i = 0; i < 4; ++i) pixel[i] = std::lround(std::clamp(parts[i], 0.0f, 1.0f) * 255);
  for (size_t i = 0; i < bytes.size(); ++i) bytes[i] = pixel[i % 4];
}

Pixels Pixels::Resized(int newWidth, int newHeight) const {
  // Halving first, so that no pixel is skipped when it gets much smaller.
  if (width >= 2 * newWidth && height >= 2 * newHeight) {
    // From 1000 to 200 on both sides it goes to 500, then 250. As 250 is less than twice 200, the
    // bilinear part below does the rest.
    Pixels half(width / 2, height / 2);
    for (int y = 0; y < half.height; ++y) {
      for (int x = 0; x < half.width; ++x) {
        Sum sum;
        // i runs through the block of four: right by i % 2, down by i / 2.
        for (int i = 0; i < 4; ++i) sum.Add(At(2 * x + i % 2, 2 * y + i / 2), 1);
        sum.Mean(4, half.At(x, y));
      }
    }
    return half.Resized(newWidth, newHeight);
  }

  Pixels resized(newWidth, newHeight);
  for (int y = 0; y < newHeight; ++y) {
    // Centres of pixels are matched, not their corners. From 2 rows to 4 the sources are -0.25,
    // 0.25, 0.75 and 1.25, and the clamp makes the outer ones 0 and 1.
    const float sourceY = std::clamp((y + 0.5f) * height / newHeight - 0.5f, 0.0f, height - 1.0f);
    const int top = static_cast<int>(sourceY), bottom = std::min(top + 1, height - 1);
    for (int x = 0; x < newWidth; ++x) {
      const float sourceX = std::clamp((x + 0.5f) * width / newWidth - 0.5f, 0.0f, width - 1.0f);
      const int left = static_cast<int>(sourceX), right = std::min(left + 1, width - 1);
      const float across = sourceX - left, down = sourceY - top;
      const std::pair<const uint8_t*, float> corners[] = {
          {At(left, top), (1 - across) * (1 - down)},
          {At(right, top), across * (1 - down)},
          {At(left, bottom), (1 - across) * down},
          {At(right, bottom), across * down},
      };
      float parts[4] = {};
      for (const auto& [pixel, weight] : corners) {
        for (int i = 0; i < 3; ++i) parts[i] += weight * pixel[i] * pixel[3];
        parts[3] += weight * pixel[3];
      }
      uint8_t* to = resized.At(x, y);
      // Dividing by the summed alpha undoes the weighting. The lower bound keeps a clear spot from
      // dividing by zero.
      for (int i = 0; i < 3; ++i) to[i] = std::lround(parts[i] / std::max(parts[3], 1e-3f));
      to[3] = std::lround(parts[3]);
    }
  }
  return resized;
}

Pixels Pixels::Blurred(int radius) const {
  // BlurLine needs at least one pixel in a line, so an empty picture must not get there.
  if (radius <= 0 || bytes.empty()) return *this;
  // Two rounds of means look like a soft lens.
  Pixels blurred = *this, lines(width, height);
  // Each round reaches half as far, rounded up: a radius of 4 gives 2 and 2, one of 5 gives 3 and
  // 3.
  const int half = (radius + 1) / 2;
  for (int round = 0; round < 2; ++round) {
    for (int y = 0; y < height; ++y) BlurLine(blurred.At(0, y), lines.At(0, y), width, 4, half);
    for (int x = 0; x < width; ++x) {
      // Down a column, the next pixel is a whole row of bytes away.
      BlurLine(lines.At(x, 0), blurred.At(x, 0), height, 4 * size_t(width), half);
    }
  }
  return blurred;
}

std::optional<Pixels> DecodePixels(std::string_view bytes, const std::string& what) {
  try {
    // The first bytes decide, whatever `what` says.
    if (bytes.starts_with("\x89PNG")) return DecodePng(bytes);
    if (bytes.starts_with("\xFF\xD8")) return DecodeJpeg(bytes);
    throw std::runtime_error("it is neither PNG nor JPEG");
  } catch (const std::exception& problem) {
    LogWarning("No picture can be read from " + what + ": " + problem.what());
    return std::nullopt;
  }
}

std::string EncodePng(const Pixels& pixels) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = pixels.width;
  image.height = pixels.height;
  image.format = PNG_FORMAT_RGBA;
  png_alloc_size_t size = 0;
  std::string file;
  // The first pass has no buffer and only finds the size. The second writes into the string, which
  // has that length by then.
  for (const bool measures : {true, false}) {
    if (!png_image_write_to_memory(&image, measures ? nullptr : file.data(), &size, false,
            pixels.bytes.data(), 0, nullptr)) {
      throw std::runtime_error(std::string("A picture could not be written: ") + image.message);
    }
    file.resize(size);
  }
  return file;
}
