#pragma once

#include <atomic>
#include <future>
#include <memory>
#include <string>
#include <vector>

#include "engine/Files.h"
#include "engine/Pixels.h"

struct GpuTexture;

// A picture as it is drawn: its colours multiplied by their alpha.
struct TexturePixels {
  TexturePixels() = default;
  explicit TexturePixels(Pixels whole);

  std::vector<Pixels> sizes;  // the whole, then each half as large as the one before
  // The whole in squares: in how many of them, above and left of here, something shines through.
  static constexpr int squareSide = 8;
  static int SquaresIn(int pixels) { return (pixels + squareSide - 1) / squareSide; }
  std::vector<uint32_t> holes;

  // Instead of all that, a mask: one byte a pixel.
  std::vector<uint8_t> mask;
  int maskWidth = 0;
};

// Pixels that the graphics card draws from or into. They are handed to it when they are first
// drawn, so a texture can be made and passed on without a window.
class Texture {
 public:
  // A picture file of content, "art/pictures/app_icon.png": read when it is first drawn, or beside
  // the game after FetchSoon. Until then its size is unknown (0).
  static std::shared_ptr<Texture> FromFile(Files::Source source, std::string file);
  static std::shared_ptr<Texture> FromPixels(Pixels pixels);
  // Null, and a warning that names `what`, when it is no PNG or JPEG.
  static std::shared_ptr<Texture> FromBytes(std::string_view bytes, const std::string& what);
  // Empty, for cameras and passes to draw into.
  static std::shared_ptr<Texture> Target(int width, int height);
  // One byte a pixel, drawn as white with that alpha: letters.
  static std::shared_ptr<Texture> Mask(int width, int height);

  Texture(int width, int height) : width_(width), height_(height) {}
  Texture(const Texture&) = delete;

  const uint64_t number = ++made_;  // no other one ever has it
  int Width() const { return width_; }
  int Height() const { return height_; }
  // A file that is wanted now or soon. It is read beside the game, then handed to the graphics card
  // while nobody waits for it.
  void FetchSoon();

  bool IsTarget() const { return kind_ == Kind::Target; }
  bool IsFetched() const;                        // it only waits for the graphics card
  bool IsLoaded() const { return bool(gpu_); }   // it lies in the graphics memory
  size_t Bytes() const;                          // that it takes there
  double WantedAt() const { return wantedAt_; }  // the last time, in real time of the App
  void Unload();                                 // a file; when it is drawn again, it is read again

  // Replaces a part of a mask: shown from the next frame on.
  void WriteMask(int x, int y, int width, int height, std::vector<uint8_t> bytes);

 private:
  friend class Gpu;
  enum class Kind { Colors, Mask, Target };
  struct Change {
    int x, y, width, height;
    std::vector<uint8_t> bytes;
  };

  inline static std::atomic<uint64_t> made_ = 0;
  int width_, height_;
  Kind kind_ = Kind::Colors;
  Files::Source source_;
  std::string file_;
  using Reading = std::packaged_task<TexturePixels()>;
  class Readers;
  TexturePixels TakePixels();
  std::shared_ptr<Reading> reading_;  // of a file, until it is on the graphics card
  std::future<TexturePixels> pixels_;
  std::vector<Change> changes_;  // of a mask
  std::shared_ptr<GpuTexture> gpu_;
  std::weak_ptr<void> gpuOwner_;  // the card that it lies on
  double wantedAt_ = 0;
};
