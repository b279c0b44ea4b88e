#pragma once

#include <memory>
#include <string>

#include "engine/Pixels.h"

struct TextureOptions {
  bool mipmaps = true;  // for what is also drawn smaller than it is
  bool repeats = false;
};

// Pixels that the graphics card draws from or into. Its size is known at once; the rest is fetched
// when it is first drawn, so a texture can be made and passed on without a window.
class Texture {
 public:
  // A picture file of content: "art/cards-1.png". Decoded when it is first drawn.
  static std::shared_ptr<Texture> FromFile(std::string file, int width, int height);
  static std::shared_ptr<Texture> FromPixels(Pixels pixels, TextureOptions options = {});
  // Nothing, and a warning, when it is no PNG or JPEG.
  static std::shared_ptr<Texture> FromBytes(std::string_view bytes, const std::string& what);
  // Empty, for cameras and passes to draw into.
  static std::shared_ptr<Texture> Target(int width, int height);

  ~Texture();
  Texture(const Texture&) = delete;

  int Width() const { return width_; }
  int Height() const { return height_; }
  Vec2 Size() const { return {width_, height_}; }
  void Replace(Pixels pixels);  // of the same size; shown from the next frame on

 private:
  friend class Gpu;
  Texture(int width, int height, TextureOptions options);

  int width_, height_;
  TextureOptions options_;
  std::string file_;
  Pixels pixels_;  // until they are on the graphics card
  bool isTarget_ = false;
  std::shared_ptr<struct GpuTexture> gpu_;
};
