#include "engine/Painter.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <condition_variable>
#include <cstdlib>
#include <cstring>
#include <functional>
#include <mutex>
#include <thread>

namespace {

// What lies behind something opaque is left out in squares of the frame. Pictures know in squares
// of the same size where they are opaque.
constexpr int squareSide = TexturePixels::squareSide;
constexpr auto SquaresIn = TexturePixels::SquaresIn;

// ---- Colours

// Two pixels with four parts each.
using Parts = uint16_t __attribute__((vector_size(16)));
using Bytes = uint8_t __attribute__((vector_size(8)));

Parts Load(const void* twoPixels) {
  Bytes bytes;
  std::memcpy(&bytes, twoPixels, sizeof bytes);
  return __builtin_convertvector(bytes, Parts);
}

Parts Times(Parts a, Parts b) {  // where 255 is one
  const Parts product = a * b + 128;
  return (product + (product >> 8)) >> 8;
}

// How much a pixel and its right neighbour count, of 256.
constexpr auto shares = [] {
  std::array<std::array<uint16_t, 8>, 256> all{};
  for (int right = 0; right < 256; ++right) {
    for (int part = 0; part < 8; ++part) all[right][part] = part < 4 ? 256 - right : right;
  }
  return all;
}();

// Shows a texture between its pixels. Places are in parts of 65536; those of a shape that is seen
// from its side may be far apart, and need 64 bits.
template <bool isMask>
class Sampler {
 public:
  Sampler(const TexturePixels& texture, int size) {
    int width = texture.maskWidth, height = 0;
    if constexpr (isMask) {
      bytes_ = texture.mask.data();
      height = texture.mask.size() / width;
    } else {
      const Pixels& pixels = texture.sizes[size];
      bytes_ = pixels.bytes.data();
      width = pixels.width;
      height = pixels.height;
    }
    stride_ = pixelBytes * width;
    mostX_ = (int64_t{width - 1} << 16) - 1;
    mostY_ = (int64_t{height - 1} << 16) - 1;
  }

  void GoToRow(int64_t y) {
    y = std::clamp<int64_t>(y, 0, mostY_);
    upper_ = bytes_ + (y >> 16) * stride_;
    low_ = y >> 8 & 255;
  }

  // The parts that two neighbours of the row have in the colour there, times 256.
  Parts At(int64_t x) const {
    x = std::clamp<int64_t>(x, 0, mostX_);
    const uint8_t* upper = upper_ + pixelBytes * (x >> 16);
    const Parts column =
        (Two(upper) * uint16_t(256 - low_) + Two(upper + stride_) * low_ + 128) >> 8;
    Parts share;
    std::memcpy(&share, shares[x >> 8 & 255].data(), sizeof share);
    return column * share;
  }

 private:
  static constexpr int pixelBytes = isMask ? 1 : 4;

  static Parts Two(const uint8_t* pixels) {
    if constexpr (!isMask) return Load(pixels);
    const uint32_t both[] = {pixels[0] * 0x01010101u, pixels[1] * 0x01010101u};
    return Load(both);
  }

  const uint8_t *bytes_, *upper_ = nullptr;
  int stride_;
  int64_t mostX_, mostY_;
  uint16_t low_ = 0;
};

// ---- Outlines

constexpr float outside = 1e9f;  // of every frame, but not of an int

// The first pixel whose middle lies there or behind.
int PixelAt(float place) {
  return static_cast<int>(std::ceil(std::clamp(place, -outside, outside) - 0.5f));
}

// From where to where a convex shape reaches in each row of a band.
struct Outline {
  static constexpr int most = 32;  // rows

  Outline(std::span<const Vec2> corners, int top, int bottom) {
    const auto [highest, lowest] = std::ranges::minmax(corners, {}, &Vec2::y);
    first = std::max(top, PixelAt(highest.y));
    end = std::min(bottom, PixelAt(lowest.y));
    for (int y = first; y < end; ++y) left[y - top] = outside, right[y - top] = -outside;
    for (size_t i = 0; i < corners.size(); ++i) {
      Vec2 from = corners[i], to = corners[(i + 1) % corners.size()];
      if (from.y > to.y) std::swap(from, to);  // neighbours get the same edge
      const float slope = (to.x - from.x) / (to.y - from.y);
      for (int y = std::max(top, PixelAt(from.y)); y < std::min(bottom, PixelAt(to.y)); ++y) {
        const float x = from.x + (static_cast<float>(y) + 0.5f - from.y) * slope;
        left[y - top] = std::min(left[y - top], x);
        right[y - top] = std::max(right[y - top], x);
      }
    }
  }

  int first, end;
  float left[most], right[most];
};

}  // namespace

// A triangle, or two that make a parallelogram.
struct Painter::Shape {
  std::array<Vec2, 4> corners;  // in pixels of the frame
  int cornerCount = 3;
  const TexturePixels* texture;
  int size;  // which one of the texture
  // What lies at the frame's upper left pixel, and how much further it is to the next one, in parts
  // of 65536.
  glm::dvec2 start, toRight, toBelow;
  uint32_t color;

  std::span<const Vec2> Corners() const { return {corners.data(), size_t(cornerCount)}; }
};

// ---- Some rows of the frame, which one thread paints

class Painter::Band {
 public:
  Band(Pixels& frame, int left, int top, int right, int bottom)
      : frame_(frame), left_(left), top_(top), right_(right), bottom_(bottom) {}

  void Paint(std::span<const Shape> shapes, const std::optional<uint32_t>& ground) {
    for (const Shape& shape : shapes) {
      const auto [left, right] = std::ranges::minmax(shape.Corners(), {}, &Vec2::x);
      if (right.x <= left_ || left.x >= right_) continue;
      const Outline outline(shape.Corners(), top_, bottom_);
      if (outline.first < outline.end) parts_.push_back({&shape, outline});
    }
    covers_.resize(size_t(SquaresIn(frame_.width)) * SquaresIn(bottom_ - top_));
    for (size_t i = 0; i < parts_.size(); ++i) Cover(parts_[i], i + 1);
    for (int y = top_; ground && y < bottom_; ++y) {
      ForVisible(0, y, left_, right_, [&](int from, int to) {
        auto* row = reinterpret_cast<uint32_t*>(frame_.At(0, y));
        std::fill(row + from, row + to, *ground);
      });
    }
    for (size_t i = 0; i < parts_.size(); ++i) Paint(parts_[i], i + 1);
  }

 private:
  struct Part {
    const Shape* shape;
    Outline outline;
  };

  // Finds the squares that it fills so that nothing shines through.
  void Cover(const Part& part, uint32_t order) {
    const Shape& shape = *part.shape;
    const TexturePixels& texture = *shape.texture;
    if (shape.color >> 24 != 255 || texture.holes.empty()) return;
    // From a square's first pixel to the ends of what it shows, with the neighbours.
    constexpr double side = squareSide - 1;
    const glm::dvec2 none(0), right = shape.toRight * side, below = shape.toBelow * side;
    const glm::dvec2 lowest = glm::min(right, none) + glm::min(below, none);
    const glm::dvec2 highest = glm::max(right, none) + glm::max(below, none) + 65536.0;
    const double inSquares = (1 << shape.size) / (65536.0 * squareSide);
    const glm::ivec2 last(
        SquaresIn(texture.sizes[0].width) - 1, SquaresIn(texture.sizes[0].height) - 1);
    const auto isOpaqueAt = [&](int x, int y) {
      const glm::dvec2 first = shape.start + shape.toRight * double(x) + shape.toBelow * double(y);
      const glm::ivec2 from = glm::clamp(glm::ivec2((first + lowest) * inSquares), {0, 0}, last);
      const glm::ivec2 to = glm::clamp(glm::ivec2((first + highest) * inSquares), {0, 0}, last) + 1;
      const auto holes = [&](int x, int y) { return texture.holes[y * (last.x + 2) + x]; };
      return holes(to.x, to.y) + holes(from.x, from.y) == holes(from.x, to.y) + holes(to.x, from.y);
    };

    const Outline& outline = part.outline;
    for (int top = top_; top + squareSide <= outline.end; top += squareSide) {
      if (top < outline.first) continue;
      const float* left = &outline.left[top - top_];
      const float* right = &outline.right[top - top_];
      const int from = std::max(PixelAt(*std::max_element(left, left + squareSide)), left_);
      const int to = std::min(PixelAt(*std::min_element(right, right + squareSide)), right_);
      for (int column = SquaresIn(from); column < to / squareSide; ++column) {
        if (isOpaqueAt(column * squareSide, top)) Covers(top)[column] = order;
      }
    }
  }

  // The latest shape that hides what lies behind it, for each square of a row.
  uint32_t* Covers(int y) {
    return &covers_[(y - top_) / squareSide * size_t(SquaresIn(frame_.width))];
  }

  template <class F>
  void ForVisible(uint32_t order, int y, int from, int to, F paint) {
    const uint32_t* covers = Covers(y);
    while (from < to) {
      const bool isHidden = covers[from / squareSide] > order;
      int end = from;
      while (end < to && (covers[end / squareSide] > order) == isHidden) {
        end = (end / squareSide + 1) * squareSide;
      }
      if (!isHidden) paint(from, std::min(end, to));
      from = end;
    }
  }

  void Paint(const Part& part, uint32_t order) {
    const Outline& outline = part.outline;
    for (int y = outline.first; y < outline.end; ++y) {
      const int from = std::max(left_, PixelAt(outline.left[y - top_]));
      const int to = std::min(right_, PixelAt(outline.right[y - top_]));
      ForVisible(order, y, from, to, [&](int from, int to) { PaintRow(*part.shape, y, from, to); });
    }
  }

  void PaintRow(const Shape& shape, int y, int from, int to) {
    const bool isMask = shape.texture->maskWidth > 0, isUpright = shape.toRight.y == 0;
    if (isMask) {
      isUpright ? PaintRow<true, true>(shape, y, from, to)
                : PaintRow<true, false>(shape, y, from, to);
    } else {
      isUpright ? PaintRow<false, true>(shape, y, from, to)
                : PaintRow<false, false>(shape, y, from, to);
    }
  }

  template <bool isMask, bool isUpright>
  void PaintRow(const Shape& shape, int y, int from, int to) {
    Sampler<isMask> sampler(*shape.texture, shape.size);
    const uint32_t twice[] = {shape.color, shape.color};
    const Parts color = Load(twice);
    const bool isWhite = shape.color == 0xFFFFFFFF;
    const glm::dvec2 start = shape.start + shape.toRight * double(from) + shape.toBelow * double(y);
    int64_t x = std::llround(start.x), down = std::llround(start.y);
    const int64_t stepX = std::llround(shape.toRight.x), stepY = std::llround(shape.toRight.y);
    uint8_t* pixel = frame_.At(from, y);
    if constexpr (isUpright) sampler.GoToRow(down);

    // Two pixels at a time, or the last one.
    const auto paint = [&](auto size) {
      if constexpr (!isUpright) sampler.GoToRow(down);
      const Parts one = sampler.At(x);
      if constexpr (!isUpright) sampler.GoToRow(down + stepY);
      const Parts next = sampler.At(x + stepX);
      Parts seen = (__builtin_shufflevector(one, next, 0, 1, 2, 3, 8, 9, 10, 11) +
                       __builtin_shufflevector(one, next, 4, 5, 6, 7, 12, 13, 14, 15) + 128) >>
                   8;
      if (!isWhite) seen = Times(seen, color);
      uint64_t painted;
      const auto store = [&](Parts parts) {
        const Bytes bytes = __builtin_convertvector(parts, Bytes);
        std::memcpy(&painted, &bytes, sizeof bytes);
      };
      store(seen);
      constexpr uint64_t opaque = 0xFF000000FF000000;
      if (painted == 0) return;
      if ((painted & opaque) != opaque) {
        uint64_t behind = 0;
        std::memcpy(&behind, pixel, size);
        const Parts alpha = __builtin_shufflevector(seen, seen, 3, 3, 3, 3, 7, 7, 7, 7);
        store(seen + Times(Load(&behind), 255 - alpha));
      }
      std::memcpy(pixel, &painted, size);
    };
    for (; from + 2 <= to; from += 2) {
      paint(std::integral_constant<size_t, 8>());
      pixel += 8;
      x += 2 * stepX;
      down += 2 * stepY;
    }
    if (from < to) paint(std::integral_constant<size_t, 4>());
  }

  Pixels& frame_;
  int left_, top_, right_, bottom_;
  std::vector<Part> parts_;  // of the shapes that lie here, back to front
  std::vector<uint32_t> covers_;
};

// ---- Threads that take parts of the same work until there are none left

class Painter::Crew {
 public:
  Crew() {
    constexpr int most = 3;  // with more, a frame waits longer for the last one than they save
    // OpenGL's own stand-in for a card goes by the same.
    const char* wanted = std::getenv("LP_NUM_THREADS");
    const int free = wanted ? std::atoi(wanted) : std::thread::hardware_concurrency() - 1;
    const int helpers = std::min(free, most);
    for (int i = 0; i < helpers; ++i) {
      helpers_.emplace_back([this](const std::stop_token& stop) { Help(stop); });
    }
  }

  void Do(int count, const std::function<void(int)>& part) {
    {
      const std::lock_guard lock(mutex_);
      part_ = &part;
      count_ = count;
      next_ = 0;
    }
    begins_.notify_all();
    Work();
    std::unique_lock lock(mutex_);
    ends_.wait(lock, [this] { return busy_ == 0; });
  }

 private:
  void Work() {
    for (int i = next_++; i < count_; i = next_++) (*part_)(i);
  }

  void Help(const std::stop_token& stop) {
    std::unique_lock lock(mutex_);
    while (begins_.wait(lock, stop, [this] { return next_ < count_; })) {
      ++busy_;
      lock.unlock();
      Work();
      lock.lock();
      if (--busy_ == 0) ends_.notify_one();
    }
  }

  std::mutex mutex_;
  std::condition_variable_any begins_;
  std::condition_variable ends_;
  const std::function<void(int)>* part_ = nullptr;
  int count_ = 0;
  int busy_ = 0;  // helpers
  std::atomic<int> next_ = 0;
  std::vector<std::jthread> helpers_;  // the last member: they end before the rest goes
};

// ---- A frame

Painter::Painter() : crew_(std::make_unique<Crew>()) {}
Painter::~Painter() = default;

bool Painter::Knows(const DrawList& list) {
  const auto corners = list.Corners();
  return std::ranges::all_of(list.Batches(), [corners](const DrawList::Batch& batch) {
    if (batch.kind != DrawList::Batch::Kind::Draw || batch.material || batch.stencil.mask) {
      return false;
    }
    for (size_t i = 0; i < batch.indices.size(); ++i) {
      const DrawList::Corner &first = corners[batch.indices[i - i % 3]],
                             &other = corners[batch.indices[i]];
      // A coin that tumbles past is small, and nobody sees that it is drawn as if it were flat.
      const float nearness = other.position.w / first.position.w;
      const bool isFlat = first.position.w > 0 && nearness > 0.8f && nearness < 1.25f;
      if (other.color != first.color || !isFlat) return false;
    }
    return true;
  });
}

void Painter::Paint(const DrawList& list, std::span<const TexturePixels* const> textures,
    std::span<const glm::ivec4> areas, std::optional<Color> ground, Pixels& frame) {
  const Vec2 size(frame.width, frame.height);
  shapes_.clear();
  for (size_t i = 0; i < textures.size(); ++i) Add(list, list.Batches()[i], *textures[i], size);

  std::optional<uint32_t> packed;
  if (ground) packed = Packed(*ground);
  for (const glm::ivec4& area : areas) {  // one after the other, since they may overlap
    constexpr int rows = Outline::most;
    const auto paintBand = [&](int i) {
      const int top = area.y + i * rows, bottom = std::min(top + rows, area.w);
      Band(frame, area.x, top, area.z, bottom).Paint(shapes_, packed);
    };
    const int bands = (area.w - area.y + rows - 1) / rows;
    constexpr int worthHelp = 1 << 16;  // pixels
    if ((area.z - area.x) * (area.w - area.y) > worthHelp) {
      crew_->Do(bands, paintBand);
    } else {
      for (int i = 0; i < bands; ++i) paintBand(i);
    }
  }
}

void Painter::Add(
    const DrawList& list, const DrawList::Batch& batch, const TexturePixels& texture, Vec2 size) {
  const auto corners = list.Corners();
  const auto onFrame = [&size](const DrawList::Corner& corner) {
    const Vec2 seen = Vec2(corner.position.x, -corner.position.y) / corner.position.w;
    return glm::round((seen + 1.0f) / 2.0f * size * 256.0f) / 256.0f;  // as graphics cards do
  };
  const auto& indices = batch.indices;
  for (size_t i = 0; i < indices.size(); i += 3) {
    const DrawList::Corner &a = corners[indices[i]], &b = corners[indices[i + 1]],
                           &c = corners[indices[i + 2]];
    Shape shape{
        .corners = {onFrame(a), onFrame(b), onFrame(c)}, .texture = &texture, .color = a.color};
    const glm::dvec2 ab = shape.corners[1] - shape.corners[0],
                     ac = shape.corners[2] - shape.corners[0];
    const double area = ab.x * ac.y - ab.y * ac.x;
    if (area == 0) continue;

    const glm::dvec2 pixelB = b.pixel - a.pixel, pixelC = c.pixel - a.pixel;
    shape.toRight = (pixelB * ac.y - pixelC * ab.y) / area;
    shape.toBelow = (pixelC * ab.x - pixelB * ac.x) / area;
    // The size whose pixels are nearest to the frame's, and rather a larger one: it is crisp.
    const double shrinks = std::max({1.0, glm::length(shape.toRight), glm::length(shape.toBelow)});
    shape.size = std::clamp<int>(
        std::lround(std::log2(shrinks) - 0.6), 0, std::max<int>(texture.sizes.size(), 1) - 1);
    const double unit = 65536.0 / (1 << shape.size);
    shape.toRight *= unit;
    shape.toBelow *= unit;
    const glm::dvec2 corner = shape.corners[0];
    shape.start = glm::dvec2(a.pixel) * unit - shape.toRight * (corner.x - 0.5) -
                  shape.toBelow * (corner.y - 0.5) - 32768.0;

    // The second half of a quadrangle: as one shape they are painted faster, and can hide what
    // lies behind their diagonal.
    const auto follows = indices.begin() + i + 3;
    if (follows < indices.end() && follows[0] == indices[i] && follows[1] == indices[i + 2]) {
      const DrawList::Corner& d = corners[follows[2]];
      const Vec2 onOtherSide = shape.corners[0] + shape.corners[2] - shape.corners[1];
      const Vec2 pixelThere = a.pixel + c.pixel - b.pixel;
      if (glm::distance(onFrame(d), onOtherSide) < 0.02f &&
          glm::distance(d.pixel, pixelThere) < 0.02f) {
        shape.corners[3] = onFrame(d);
        shape.cornerCount = 4;
        i += 3;
      }
    }
    shapes_.push_back(shape);
  }
}
