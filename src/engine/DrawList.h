#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/ChangedAreas.h"
#include "engine/Picture.h"

class Material;
class TextLayout;

struct Vertex {
  Vec3 position{0};
  Vec2 pixel{0};  // of the texture, from its upper left corner
  Color color;
};

// A small picture that faces the camera wherever it is: particles are such.
struct Billboard {
  Vec3 position{0};
  Vec2 size{1};
  Vec3 angles{0};  // in degrees, seen from the camera
  Color color;
};

uint32_t Packed(Color color);  // multiplied by its alpha, a byte for each part

// What a Graphic adds its picture to. Places are in the space of its object. The object's matrix,
// the graphic's colour and material, and the tint that stands above them are set before Draw is
// called and work by themselves; Draw may change them for what it adds afterwards.
class DrawList {
 public:
  // The page of the picture stretched over a rectangle.
  void Add(const Picture& picture, Rect place, Color color = {});
  // The same, but its borders keep their size. Scale: the object's units an art unit.
  void AddSliced(const Picture& picture, Rect place, Color color = {}, float scale = 1);
  // Part of a picture, for bars that fill: 0 to 1 of the page, from its lower left corner.
  void AddPart(const Picture& picture, Rect place, Rect part, Color color = {});
  void Add(Rect place, Color color);  // plain
  // Two-sided triangles; a null texture is white.
  void AddMesh(const std::shared_ptr<Texture>& texture, std::span<const Vertex> vertices,
      std::span<const uint16_t> indices);
  void AddBillboard(const Picture& picture, const Billboard& billboard);
  // The layout's box hangs from its upper left corner. Scale: the object's units an art unit.
  void AddText(const TextLayout& text, Vec2 upperLeft, Color color = {}, float scale = 1);
  void AddLine(Vec3 from, Vec3 to, float width, Color color = {});

  // Until PopClip nothing is drawn outside this rectangle, which turns with the object.
  void PushClip(Rect place);
  void PopClip();
  // Until PopMask only what lies on the opaque part of the picture is drawn.
  void PushMask(const Picture& picture, Rect place);
  void PopMask();

  Mat4 matrix{1};
  Color color;                         // the graphic's own
  Color tint;                          // of everything below a group
  const Material* material = nullptr;  // null: the default

  // ---- For the renderer

  // Where it is seen from. Without a camera a unit is a pixel.
  struct View {
    Mat4 projection{1};       // from the world to -1 … 1
    Quat facing{1, 0, 0, 0};  // of the camera
    Vec2 pixels{2, 2};
  };
  void Begin();  // an empty picture
  void SeeFrom(const View& view);

  // Ends the clips and masks that have begun since: a graphic that fails may leave some open.
  struct Depth {
    size_t clips, masks;
  };
  Depth GetDepth() const { return {clips_.size(), masks_.size()}; }
  void ReturnTo(Depth depth);

  // Sprites that are masked from now on see these; the masks of before are gone.
  struct SpriteMaskPlace {
    const Picture* picture;
    Mat4 matrix;
  };
  void SetSpriteMasks(std::span<const SpriteMaskPlace> masks);
  enum class Masking { None, Inside, Outside };
  void SetMasking(Masking masking);  // of what is added next

  // A corner as the graphics card gets it.
  struct Corner {
    Vec4 position;
    Vec2 pixel;      // of the texture
    Vec2 place;      // 0 to 1 of the picture's page, from its upper left corner
    uint32_t color;  // multiplied by its alpha
  };

  // What the stencil of a pixel must hold, in the bits of `mask`, for it to be drawn. The highest
  // bit marks what sprite masks cover; those below count the widget masks around what is drawn.
  struct Stencil {
    uint8_t value = 0, mask = 0;
    friend bool operator==(Stencil, Stencil) = default;
  };
  static constexpr uint8_t spriteMaskBit = 0x80, widgetMaskBits = 0x7F;

  // What is drawn in one go. Pictures that don't overlap may change their order to share one.
  struct Batch {
    enum class Kind { Draw, EnterMask, LeaveMask, ClearSpriteMasks, AddSpriteMask };
    Kind kind = Kind::Draw;
    std::shared_ptr<Texture> texture;
    const Material* material = nullptr;
    Stencil stencil;
    std::vector<uint32_t> indices;
    std::vector<Vec4> areas;  // of what it holds: left, bottom, right, top
  };
  std::span<const Batch> Batches() const { return {batches_.data(), batchCount_}; }
  std::span<const Corner> Corners() const { return corners_; }
  std::span<const DrawnShape> Shapes() const { return shapes_; }  // in the order of drawing
  // Of what lies behind a picture over the whole screen, and so isn't drawn. It may come to light.
  std::span<const std::shared_ptr<Texture>> HiddenTextures() const { return hidden_; }

 private:
  // An upright rectangle in the object's space, and what its lower left and upper right ends show.
  struct Quad {
    Vec2 from, to;
    Vec2 pixelFrom, pixelTo;
    Vec2 placeFrom{0, 1}, placeTo{1, 0};
    uint32_t color;
  };
  struct PushedMask {
    std::shared_ptr<Texture> texture;
    std::vector<Corner> corners;
  };
  using ClipSides = std::array<Vec3, 4>;  // what lies on their positive side is seen

  void AddRegion(const Picture& picture, Rect place, Vec2 pageFrom, Vec2 pageTo, uint32_t packed);
  bool CoversScreen(const Quad& quad) const;
  void HideAll();
  void AddQuads(const std::shared_ptr<Texture>& texture, std::span<const Quad> quads);
  void AddShapes(const std::shared_ptr<Texture>& texture, std::span<Corner> corners,
      std::span<const uint16_t> indices, int cornersPerShape);
  void NoteShape(const Texture& texture, std::span<const Corner> corners,
      std::span<const uint16_t> indices, Vec4 area);
  void AddClipped(Batch& batch, std::span<const Corner> shape);
  Batch& BatchFor(const std::shared_ptr<Texture>& texture, Vec4 area);
  Batch& StartBatch(Batch::Kind kind, const std::shared_ptr<Texture>& texture);
  void AddMaskShape(Batch::Kind kind, const PushedMask& mask);
  PushedMask MaskShape(const Picture& picture, Rect place) const;
  Corner Project(const Mat4& toScreen, Vec3 position) const;
  float PixelsPerUnit(const Mat4& toScreen) const;
  uint32_t Pack(Color given) const;       // with the graphic's colour
  uint32_t PackPlain(Color given) const;  // with its alpha alone

  View view_;
  std::vector<Corner> corners_;
  std::vector<DrawnShape> shapes_;
  uint64_t changes_ = 0;        // of what looks different in each frame
  std::vector<Batch> batches_;  // the first batchCount_ are in use; the rest keep their memory
  size_t batchCount_ = 0;
  std::vector<std::shared_ptr<Texture>> hidden_;
  Stencil stencil_;
  std::vector<ClipSides> clips_;
  std::vector<PushedMask> masks_;

  std::vector<Quad> quads_;  // kept for their memory
  std::vector<Corner> quadCorners_;
};
