#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Content.h"
#include "engine/Texture.h"

// How the three measures of the game belong together: pictures and canvases are laid out in art
// units, 720 to the height of the screen, and the main camera shows 10 world units of height. So a
// card of 90 x 126 art units is 1.25 x 1.75 units on the board, whatever the pixels it is drawn
// with.
constexpr float artUnitsPerUnit = 72;

// The borders of a stretched picture that keep their size, in art units.
struct SliceBorder {
  float left = 0, top = 0, right = 0, bottom = 0;

  explicit operator bool() const { return left + top + right + bottom > 0; }
};

// A piece of a texture that is drawn as one thing. Content names those of the art folder:
// "cards/back"; docs/art.md tells how they are made. All of it but the pixels is known without a
// window.
class Picture : public Asset {
  COMPONENT(Picture, Asset)

 public:
  static constexpr std::string_view folder = "pictures";
  static std::unique_ptr<Picture> Load(const std::string& name);  // throws when there is none
  static bool Exists(const std::string& name);

  // Content's textures that nobody has wanted for so long leave the graphics memory until they are
  // drawn again.
  static void UnloadUnused(double seconds);
  static std::vector<std::shared_ptr<Texture>> ContentTextures();  // that were ever asked for
  static std::vector<std::shared_ptr<Texture>> ShownTextures();    // on the last frame

  // A whole texture, or a part of it (in pixels, from its upper left corner), at run time. It shows
  // 100 pixels a world unit, and on a canvas one pixel an art unit. Whoever makes it keeps it.
  static std::unique_ptr<Picture> Of(std::shared_ptr<Texture> texture, Vec2 pivot = {0.5f, 0.5f});
  static std::unique_ptr<Picture> Of(std::shared_ptr<Texture> texture, Rect part, Vec2 pivot);
  // Null, and a warning that names `what`, when the bytes are no PNG or JPEG.
  static std::unique_ptr<Picture> FromBytes(std::string_view bytes, const std::string& what);

  Vec2 Size() const { return pageSize / pixelsPerArtUnit; }    // in art units
  Vec2 WorldSize() const { return pageSize / pixelsPerUnit; }  // in world units

  std::shared_ptr<Texture> texture;
  Rect pixels;             // in the texture, from its upper left corner
  Vec2 pageSize{0};        // in pixels, with the transparent margins that are not stored
  Vec2 pageOffset{0};      // of the stored pixels on the page, from its upper left corner
  Vec2 pivot{0.5f, 0.5f};  // 0 to 1 of the page, from its lower left corner
  SliceBorder slice;
  bool opaque = false;  // nothing shines through anywhere
  float pixelsPerArtUnit = 1;
  float pixelsPerUnit = 100;

  std::vector<std::string> layers;  // pictures that make it up, back to front, all on its own page
  bool hidden = false;              // a layer that is shown in place of another, like a second face
};
