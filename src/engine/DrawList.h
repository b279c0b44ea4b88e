#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/Picture.h"

class Material;
class TextLayout;

// One corner of what is drawn.
struct Vertex {
  Vec3 position{0};
  Vec2 uv{0};  // 0 to 1 of the texture, from its upper left corner
  Color color;
};

// A small picture that faces the camera wherever it is: particles are such.
struct Billboard {
  Vec3 position{0};
  Vec2 size{1};
  Vec3 angles{0};  // in degrees, seen from the camera
  Color color;
};

// What a Graphic adds its picture to. Places are in the space of its object (`matrix`); everything
// is drawn with `material` and tinted by `tint`, which is what stands above the object gives it.
// All three are set before Draw is called, and may be changed in it. The graphic's own colour goes
// with each call: Add(*picture, place, color).
class DrawList {
 public:
  // The page of the picture stretched over a rectangle.
  void Add(const Picture& picture, Rect place, Color color = {});
  // The same, but the borders keep their size: `unitsPerArtUnit` is 1 on a canvas.
  void AddSliced(const Picture& picture, Rect place, float unitsPerArtUnit = 1, Color color = {});
  // Part of a picture, for bars that fill: 0 to 1 of the page, from its lower left corner.
  void AddPart(const Picture& picture, Rect place, Rect part, Color color = {});
  void Add(Rect place, Color color);  // plain
  // Two-sided triangles; a null texture is white.
  void AddMesh(const std::shared_ptr<Texture>& texture, std::span<const Vertex> vertices,
      std::span<const uint16_t> indices);
  void AddBillboard(const Picture& picture, const Billboard& billboard);
  // The layout's box hangs from its upper left corner. Scale: the object's units an art unit.
  void AddText(const TextLayout& text, Vec2 upperLeft, Color color, float scale = 1);
  void AddLine(Vec3 from, Vec3 to, float width, Color color = {});

  // Until PopClip nothing is drawn outside this rectangle, which turns with the object.
  void PushClip(Rect place);
  void PopClip();
  // Until PopMask only what lies on the opaque part of the picture is drawn.
  void PushMask(const Picture& picture, Rect place);
  void PopMask();

  Mat4 matrix{1};
  Color tint;
  const Material* material = nullptr;  // null: the default
};
