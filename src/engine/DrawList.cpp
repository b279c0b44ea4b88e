/*
 * Turns pictures, texts, lines and meshes into projected corners and into batches of indices that
 * share a texture, a material and a stencil state. Begin empties the list and SeeFrom sets the
 * view; both come before drawing, as shapes are projected at once with the view and matrix of that
 * moment. Visible shapes pass through AddShapes, which drops what cannot be seen, cuts the rest to
 * the clips and looks for a batch to join. Masks skip that path and get batches of their own, in
 * step with stencil_.
 */
#include "engine/DrawList.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <functional>
#include <stdexcept>

#include "engine/App.h"
#include "engine/GlyphAtlas.h"
#include "engine/Material.h"
#include "engine/TextLayout.h"

namespace {

// Two triangles along the diagonal from corner 0 to 2, so quads have to list their corners around
// the edge, as AddQuads does: lower left, lower right, upper right, upper left.
constexpr uint16_t quadIndices[] = {0, 1, 2, 0, 2, 3};

// How many of the latest batches are searched for one that takes another picture.
constexpr size_t searchedBatches = 12;

Vec2 LowerLeft(Rect rect) { return {rect.x, rect.y}; }
Vec2 UpperRight(Rect rect) { return {rect.Right(), rect.Top()}; }

bool Overlap(const Vec4& a, const Vec4& b) {
  return a.x < b.z && b.x < a.z && a.y < b.w && b.y < a.w;
}

DrawList::Corner Between(const DrawList::Corner& a, const DrawList::Corner& b, float fraction) {
  uint32_t color = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    const float from = a.color >> shift & 255, to = b.color >> shift & 255;
    color |= static_cast<uint32_t>(from + (to - from) * fraction + 0.5f) << shift;
  }
  return {a.position + (b.position - a.position) * fraction,
      a.pixel + (b.pixel - a.pixel) * fraction, a.place + (b.place - a.place) * fraction, color};
}

Vec2 OnScreen(const DrawList::Corner& corner) { return Vec2(corner.position) / corner.position.w; }

// What they cover of the screen. Behind the camera there is no telling.
Vec4 AreaOf(std::span<const DrawList::Corner> corners) {
  // Starts inside out, so that the first corner on the screen replaces both ends. A shape off to
  // the right, from 2 to 3, gets 1 to 3, which merely touches the screen.
  Vec4 area{1, 1, -1, -1};
  for (const DrawList::Corner& corner : corners) {
    if (corner.position.w <= 0) return everywhere;
    const Vec2 place = OnScreen(corner);
    area = {std::min(area.x, place.x), std::min(area.y, place.y), std::max(area.z, place.x),
        std::max(area.w, place.y)};
  }
  return area;
}

// Nearer than the camera sees, or farther.
bool IsOutOfSight(std::span<const DrawList::Corner> corners) {
  const auto isTooNear = [](const auto& corner) { return corner.position.z < -corner.position.w; };
  const auto isTooFar = [](const auto& corner) { return corner.position.z > corner.position.w; };
  return std::ranges::all_of(corners, isTooNear) || std::ranges::all_of(corners, isTooFar);
}

// A petal that tumbles through the near end of what the camera sees would be cut in half.
void KeepWhole(std::span<DrawList::Corner> corners) {
  for (DrawList::Corner& corner : corners) {
    // Behind the camera w is negative and -w to w would be no range for clamp, so these corners
    // get a depth of 0.
    const float end = std::max(corner.position.w, 0.0f);
    corner.position.z = std::clamp(corner.position.z, -end, end);
  }
}

// One number for many, which is hardly ever the same for others.
class Digest {
 public:
  void Add(uint64_t value) { sum_ = (std::rotl(sum_, 23) ^ value) * 0x9E3779B97F4A7C15; }
  void Add(Vec2 value) {
    Add(uint64_t{std::bit_cast<uint32_t>(value.x)} << 32 | std::bit_cast<uint32_t>(value.y));
  }
  uint64_t Sum() const { return sum_; }

 private:
  uint64_t sum_ = 1;
};

// The part of a convex shape on the positive side of a line across the screen.
void CutShape(std::vector<DrawList::Corner>& shape, Vec3 side) {
  const auto distance = [side](const DrawList::Corner& corner) {
    return side.x * corner.position.x + side.y * corner.position.y + side.z * corner.position.w;
  };
  std::vector<DrawList::Corner> kept;
  for (size_t i = 0; i < shape.size(); ++i) {
    const DrawList::Corner &here = shape[i], &next = shape[(i + 1) % shape.size()];
    const float from = distance(here), to = distance(next);
    if (from >= 0) kept.push_back(here);
    // The edge crosses the line here. With distances of 3 and -1 the crossing lies at 3 / (3 + 1),
    // three quarters of the way. The distance changes evenly along the edge, as it is taken before
    // the division by w.
    if ((from >= 0) != (to >= 0)) kept.push_back(Between(here, next, from / (from - to)));
  }
  shape = std::move(kept);
}

}  // namespace

// Multiplies the color by its alpha and puts red in the lowest byte, alpha in the highest. Full
// red with alpha 0.5 has 128 in both. An alpha of 0 makes the whole number 0, which AddShapes
// takes as nothing to draw.
uint32_t Packed(Color color) {
  const float alpha = std::clamp(color.a, 0.0f, 1.0f);
  const auto part = [alpha](float value) {
    return static_cast<uint32_t>(std::clamp(value, 0.0f, 1.0f) * alpha * 255 + 0.5f);
  };
  return part(color.r) | part(color.g) << 8 | part(color.b) << 16 | part(1) << 24;
}

void DrawList::Begin() {
  corners_.clear();
  shapes_.clear();
  hidden_.clear();
  batchCount_ = 0;
  // The batches stay for their memory to be used again, but must not keep textures alive.
  for (Batch& batch : batches_) batch.texture.reset();
  stencil_ = {};
  clips_.clear();
  masks_.clear();
}

void DrawList::SeeFrom(const View& view) {
  view_ = view;
  matrix = Mat4(1);
  color = tint = {};
  material = nullptr;
}

// ---- Pictures

void DrawList::Add(const Picture& picture, Rect place, Color color) {
  AddRegion(picture, place, {0, 0}, picture.pageSize, Pack(color));
}

void DrawList::AddPart(const Picture& picture, Rect place, Rect part, Color color) {
  // Pages count from their upper left corner.
  const Vec2 page = picture.pageSize;
  AddRegion(picture, place, {part.x * page.x, (1 - part.Top()) * page.y},
      {part.Right() * page.x, (1 - part.y) * page.y}, Pack(color));
}

// A part of the page, in its pixels, stretched over a place.
void DrawList::AddRegion(
    const Picture& picture, Rect place, Vec2 pageFrom, Vec2 pageTo, uint32_t packed) {
  // Only what is stored needs drawing. A pixel more, where the page goes on, keeps edges smooth.
  const Vec2 storedFrom = picture.pageOffset - glm::min(picture.pageOffset, Vec2(1));
  const Vec2 storedEnd = picture.pageOffset + picture.pixels.Size();
  const Vec2 storedTo = storedEnd + glm::clamp(picture.pageSize - storedEnd, Vec2(0), Vec2(1));
  // A tiled picture may run beyond its page, so what is asked for must not be trimmed to what is
  // stored.
  const bool repeats = material && material->shader == "Tiled";
  const Vec2 from = repeats ? pageFrom : glm::max(pageFrom, storedFrom);
  const Vec2 to = repeats ? pageTo : glm::min(pageTo, storedTo);
  if (to.x <= from.x || to.y <= from.y) return;

  // Negative for a mirrored place, as AddSliced passes. When page pixels 0 to 100 fill a place 50
  // wide and the trimmed part starts at pixel 20, the quad starts 10 from the edge.
  const Vec2 unit = place.Size() / (pageTo - pageFrom);
  const Vec2 toTexture = LowerLeft(picture.pixels) - picture.pageOffset;
  const Quad quad{
      .from = {place.x + (from.x - pageFrom.x) * unit.x,
          place.Top() - (to.y - pageFrom.y) * unit.y},
      .to = {place.x + (to.x - pageFrom.x) * unit.x, place.Top() - (from.y - pageFrom.y) * unit.y},
      .pixelFrom = toTexture + Vec2(from.x, to.y),
      .pixelTo = toTexture + Vec2(to.x, from.y),
      .placeFrom = Vec2(from.x, to.y) / picture.pageSize,
      .placeTo = Vec2(to.x, from.y) / picture.pageSize,
      .color = packed,
  };
  // Before the picture itself is added, or it would be thrown away with the rest.
  if (picture.opaque && CoversScreen(quad)) HideAll();
  AddQuads(picture.texture, {&quad, 1});
}

bool DrawList::CoversScreen(const Quad& quad) const {
  // A material, a clip, a mask or an alpha below 255 could let something beneath show through.
  const bool isPlain = !material && clips_.empty() && !stencil_.mask && quad.color >> 24 == 255;
  if (!isPlain) return false;

  const Mat4 toScreen = view_.projection * matrix;
  const Vec2 from = OnScreen(Project(toScreen, Vec3(quad.from, 0)));
  const Vec2 to = OnScreen(Project(toScreen, Vec3(quad.to, 0)));
  // A third corner tells a turned or slanted quad, whose extent could reach the edges and still
  // leave the screen's corners bare.
  const Vec2 lowerRight = OnScreen(Project(toScreen, Vec3(quad.to.x, quad.from.y, 0)));
  constexpr float nearly = 1e-3f;  // half a pixel of 1000
  const bool isUpright = glm::distance(lowerRight, Vec2(to.x, from.y)) < nearly;
  const Vec2 low = glm::min(from, to), high = glm::max(from, to);
  return isUpright && std::max(low.x, low.y) < nearly - 1 && std::min(high.x, high.y) > 1 - nearly;
}

void DrawList::HideAll() {
  const auto isMask = [](const Batch& batch) { return batch.kind != Batch::Kind::Draw; };
  if (std::ranges::any_of(Batches(), isMask)) return;  // what comes next may need them
  for (const Batch& batch : Batches()) hidden_.push_back(batch.texture);
  corners_.clear();
  shapes_.clear();
  batchCount_ = 0;
}

void DrawList::AddSliced(const Picture& picture, Rect place, Color color, float scale) {
  const SliceBorder& slice = picture.slice;
  const Vec2 page = picture.pageSize;
  // A negative size mirrors the picture. The strips are laid out with positive lengths, and the
  // signs return when the parts are placed.
  const Vec2 side{std::copysign(1.0f, place.width), std::copysign(1.0f, place.height)};
  const Vec2 size = glm::abs(place.Size());

  // A picture that stretches in one direction alone grows as a whole in the other.
  float unit = scale / picture.pixelsPerArtUnit;
  // With no borders above and below, the height sets the scale: a page 100 pixels high on a place
  // 50 high gives 0.5, also for the left and right borders.
  if (slice.top + slice.bottom == 0) unit = size.y / page.y;
  if (slice.left + slice.right == 0) unit = size.x / page.x;

  // A stretch of the page, in its pixels, and where it lies on the place.
  struct Strip {
    float from, to, placeFrom, placeTo;
  };
  const auto cut = [unit](float before, float after, float pageLength, float length) {
    const float borders = (before + after) * unit;
    // Borders that do not fit are pressed together. At a unit of 1, two of 20 on a length of 30
    // shrink to 15 each, which leaves the middle empty, to be skipped below.
    const float shrink = borders > 0 ? std::min(1.0f, length / borders) : 1;
    const float start = before * unit * shrink, end = length - after * unit * shrink;
    // Little room shows little of the middle: pressed together, it would be a blurred line.
    const float most = borders > 0 ? 2 * (end - start) / unit : pageLength;
    // Hides as much on either side of the middle's center. At a unit of 1, a page of 100 with
    // borders of 20 on a length of 50 has 10 left for the middle: most is 20, hidden 20, and
    // pixels 40 to 60 are shown.
    const float hidden = std::max(0.0f, pageLength - before - after - most) / 2;
    return std::array<Strip, 3>{
        {{0, before, 0, start}, {before + hidden, pageLength - after - hidden, start, end},
            {pageLength - after, pageLength, end, length}}};
  };
  const float pixels = picture.pixelsPerArtUnit;
  const auto columns = cut(slice.left * pixels, slice.right * pixels, page.x, size.x);
  const auto rows = cut(slice.top * pixels, slice.bottom * pixels, page.y, size.y);

  const uint32_t packed = Pack(color);
  for (const Strip& row : rows) {
    for (const Strip& column : columns) {
      if (column.to <= column.from || row.to <= row.from) continue;
      const Rect part{place.x + column.placeFrom * side.x, place.Top() - row.placeTo * side.y,
          (column.placeTo - column.placeFrom) * side.x, (row.placeTo - row.placeFrom) * side.y};
      AddRegion(picture, part, {column.from, row.from}, {column.to, row.to}, packed);
    }
  }
}

void DrawList::Add(Rect place, Color color) {
  const Quad quad{.from = LowerLeft(place),
      .to = UpperRight(place),
      .pixelFrom = GlyphAtlas::white.Center(),
      .pixelTo = GlyphAtlas::white.Center(),
      .color = Pack(color)};
  if (CoversScreen(quad)) HideAll();
  AddQuads(App::State<GlyphAtlas>().White(), {&quad, 1});
}

void DrawList::AddMesh(const std::shared_ptr<Texture>& texture, std::span<const Vertex> vertices,
    std::span<const uint16_t> indices) {
  const Mat4 toScreen = view_.projection * matrix;
  // AddMesh, AddLine and AddQuads share this buffer. AddShapes copies from it before it returns,
  // so the next call may clear it.
  quadCorners_.clear();
  for (const Vertex& vertex : vertices) {
    Corner corner = Project(toScreen, vertex.position);
    corner.pixel = texture ? vertex.pixel : GlyphAtlas::white.Center();
    corner.place = {0, 0};
    corner.color = Pack(vertex.color);
    quadCorners_.push_back(corner);
  }
  AddShapes(texture ? texture : App::State<GlyphAtlas>().White(), quadCorners_, indices, 3);
}

void DrawList::AddBillboard(const Picture& picture, const Billboard& billboard) {
  const Mat4 before = matrix;
  // Of the matrix the billboard keeps the position, and the length of the first column as its
  // scale; its turn gives way to the view's.
  const float scale = glm::length(Vec3(matrix[0]));
  matrix = glm::mat4_cast(view_.facing * FromEuler(billboard.angles));
  for (int i = 0; i < 3; ++i) matrix[i] *= scale;
  matrix[3] = before * Vec4(billboard.position, 1);
  const Vec2 size = billboard.size;
  Add(picture, {-picture.pivot.x * size.x, -picture.pivot.y * size.y, size.x, size.y},
      billboard.color);
  matrix = before;
}

void DrawList::AddLine(Vec3 from, Vec3 to, float width, Color color) {
  const Mat4 toScreen = view_.projection * matrix;
  const Corner ends[] = {Project(toScreen, from), Project(toScreen, to)};
  const Vec2 half = view_.pixels / 2.0f;
  // Measured in pixels, because a direction in screen units would be skewed where the view is not
  // square.
  const Vec2 start = Vec2(ends[0].position) / ends[0].position.w * half;
  const Vec2 end = Vec2(ends[1].position) / ends[1].position.w * half;
  if (start == end) return;

  const Vec2 along = glm::normalize(end - start);
  // Half the width to either side, back in screen units. A width of 2 at 10 pixels per unit is 10
  // pixels each way, or 0.02 across a view 1000 pixels wide.
  const Vec2 across = Vec2(-along.y, along.x) * (width * PixelsPerUnit(toScreen) / 2) / half;
  quadCorners_.clear();
  for (const auto& [corner, sign] : {std::pair(ends[0], 1.0f), std::pair(ends[1], 1.0f),
           std::pair(ends[1], -1.0f), std::pair(ends[0], -1.0f)}) {
    Corner moved = corner;
    // Multiplied by w, which the later division takes out again, so that a far end stays as wide
    // as a near one.
    moved.position += Vec4(across * sign * corner.position.w, 0, 0);
    moved.pixel = GlyphAtlas::white.Center();
    moved.color = Pack(color);
    quadCorners_.push_back(moved);
  }
  AddShapes(App::State<GlyphAtlas>().White(), quadCorners_, {}, 4);
}

// ---- Texts

void DrawList::AddText(const TextLayout& text, Vec2 upperLeft, Color given, float scale) {
  if (text.glyphs_.empty()) return;
  GlyphAtlas& atlas = App::State<GlyphAtlas>();
  const float pixels = PixelsPerUnit(view_.projection * matrix) * scale;
  const TextStyle& style = text.style_;

  const auto addLetters = [&](Vec2 offset, float outline, bool filled, uint32_t packed) {
    quads_.clear();
    size_t page = 0;
    // A batch holds one texture, so the quads gathered so far go out whenever the page changes,
    // and once more at the end.
    const auto flush = [&] {
      if (!quads_.empty()) AddQuads(atlas.At(page), quads_);
      quads_.clear();
    };
    for (const TextLayout::Glyph& glyph : text.glyphs_) {
      if (glyph.character >= text.visibleCharacters) continue;
      const GlyphAtlas::Letter& letter =
          atlas.Find(glyph.face, glyph.index, glyph.size * pixels, outline);
      if (letter.pixels.width == 0) continue;
      if (letter.texture != page) {
        flush();
        page = letter.texture;
      }
      const Vec2 corner =
          upperLeft + (offset + glyph.position + LowerLeft(letter.place) * glyph.size) * scale;
      const Rect& stored = letter.pixels;
      // A letter's own color counts for the filled letters alone; shadow and outline keep one
      // color throughout.
      quads_.push_back({.from = corner,
          .to = corner + letter.place.Size() * glyph.size * scale,
          .pixelFrom = {stored.x, stored.Top()},
          .pixelTo = {stored.Right(), stored.y},
          .color = filled && glyph.color ? PackPlain(*glyph.color) : packed});
    }
    flush();
  };

  const float outline = style.outline.a > 0 ? style.outlineWidth : 0;
  const float fade = given.a;
  const auto faded = [fade](Color color) {
    return Color{color.r, color.g, color.b, color.a * fade};
  };
  // From back to front: shadow, outline, letters. The shadow takes the outline's width, so it is
  // as broad as the outlined letter, and both fade with the given alpha.
  if (style.shadow.a > 0) {
    addLetters(style.shadowOffset, outline, false, PackPlain(faded(style.shadow)));
  }
  if (outline > 0) addLetters({0, 0}, outline, false, PackPlain(faded(style.outline)));
  addLetters({0, 0}, 0, true, Pack(given));
}

// ---- Clips and masks

void DrawList::PushClip(Rect place) {
  const Mat4 toScreen = view_.projection * matrix;
  const auto at = [&](Vec2 point) {
    const Vec4 seen = toScreen * Vec4(point, 0, 1);
    return Vec3(seen.x, seen.y, seen.w);
  };
  const Vec2 from = LowerLeft(place), to = UpperRight(place);
  const Vec3 corners[] = {at(from), at({to.x, from.y}), at(to), at({from.x, to.y})};
  const Vec3 middle = at(place.Center());
  ClipSides sides;
  for (int i = 0; i < 4; ++i) {
    // The cross product of two corners is the line through them on the screen. For (-1, -1, 1) and
    // (1, -1, 1) it is (0, 2, 2), positive where y is above -w. The middle then decides the sign,
    // so that CutShape keeps the inside whichever way the corners run.
    const Vec3 side = glm::cross(corners[i], corners[(i + 1) % 4]);
    sides[i] = glm::dot(side, middle) < 0 ? -side : side;
  }
  clips_.push_back(sides);
}

void DrawList::PopClip() {
  if (clips_.empty()) throw std::logic_error("PopClip without PushClip");
  clips_.pop_back();
}

void DrawList::ReturnTo(Depth depth) {
  // Clips can simply be dropped, but masks have to be popped one at a time, as each adds a batch
  // that takes it back. A depth beyond the present one changes nothing.
  if (clips_.size() > depth.clips) clips_.resize(depth.clips);
  while (masks_.size() > depth.masks) PopMask();
}

DrawList::PushedMask DrawList::MaskShape(const Picture& picture, Rect place) const {
  // What is stored of the page is enough: its margins are transparent.
  const Vec2 unit = place.Size() / picture.pageSize;
  const Vec2 from{place.x + picture.pageOffset.x * unit.x,
      place.Top() - (picture.pageOffset.y + picture.pixels.height) * unit.y};
  const Vec2 to = from + picture.pixels.Size() * unit;
  const Mat4 toScreen = view_.projection * matrix;
  // Kept as projected corners, so that PopMask repeats the shape exactly even if matrix has
  // changed since.
  PushedMask mask{picture.texture, {}};
  const Rect& stored = picture.pixels;
  for (const auto& [point, pixel] : {std::pair(from, Vec2(stored.x, stored.Top())),
           std::pair(Vec2(to.x, from.y), Vec2(stored.Right(), stored.Top())),
           std::pair(to, Vec2(stored.Right(), stored.y)),
           std::pair(Vec2(from.x, to.y), Vec2(stored.x, stored.y))}) {
    Corner corner = Project(toScreen, Vec3(point, 0));
    corner.pixel = pixel;
    corner.color = 0xFFFFFFFF;
    mask.corners.push_back(corner);
  }
  return mask;
}

void DrawList::AddMaskShape(Batch::Kind kind, const PushedMask& mask) {
  NoteShape(*mask.texture, mask.corners, {}, AreaOf(mask.corners));
  // Neither trimmed, clipped nor joined to an earlier batch: a mask has to leave the way it
  // entered.
  Batch& batch = StartBatch(kind, mask.texture);
  const uint32_t first = static_cast<uint32_t>(corners_.size());
  corners_.insert(corners_.end(), mask.corners.begin(), mask.corners.end());
  for (const uint16_t index : quadIndices) batch.indices.push_back(first + index);
}

void DrawList::PushMask(const Picture& picture, Rect place) {
  masks_.push_back(MaskShape(picture, place));
  // Comes before the changes below, because the batch copies stencil_ and has to see the depth
  // outside the new mask. PopMask likewise adds its batch while the value still counts the mask.
  AddMaskShape(Batch::Kind::EnterMask, masks_.back());
  stencil_.value += 1;
  stencil_.mask |= widgetMaskBits;
}

void DrawList::PopMask() {
  if (masks_.empty()) throw std::logic_error("PopMask without PushMask");
  AddMaskShape(Batch::Kind::LeaveMask, masks_.back());
  masks_.pop_back();
  stencil_.value -= 1;
  if (masks_.empty()) stencil_.mask &= ~widgetMaskBits;
}

void DrawList::SetSpriteMasks(std::span<const SpriteMaskPlace> masks) {
  StartBatch(Batch::Kind::ClearSpriteMasks, nullptr);
  const Mat4 before = matrix;
  for (const SpriteMaskPlace& mask : masks) {
    matrix = mask.matrix;
    const Vec2 size = mask.picture->WorldSize();
    const Vec2 corner = -mask.picture->pivot * size;
    AddMaskShape(
        Batch::Kind::AddSpriteMask, MaskShape(*mask.picture, {corner.x, corner.y, size.x, size.y}));
  }
  matrix = before;
}

void DrawList::SetMasking(Masking masking) {
  // Clears the bit first, so nothing is left of the setting before. None leaves it out of the
  // mask, Inside asks for it to be set, and any other choice asks for it to be clear.
  stencil_.value &= ~spriteMaskBit;
  stencil_.mask &= ~spriteMaskBit;
  if (masking != Masking::None) stencil_.mask |= spriteMaskBit;
  if (masking == Masking::Inside) stencil_.value |= spriteMaskBit;
}

// ---- What all of it comes down to

DrawList::Corner DrawList::Project(const Mat4& toScreen, Vec3 position) const {
  return {toScreen * Vec4(position, 1), {0, 0}, {0, 0}, 0};
}

float DrawList::PixelsPerUnit(const Mat4& toScreen) const {
  // The depth at the origin of the matrix stands for the whole. Near 0 it counts as 1, to avoid
  // dividing by nothing.
  const float depth = std::abs(toScreen[3].w) > 1e-6f ? std::abs(toScreen[3].w) : 1;
  const Vec2 half = view_.pixels / 2.0f;
  return std::max(glm::length(Vec2(toScreen[0]) * half), glm::length(Vec2(toScreen[1]) * half)) /
         depth;
}

uint32_t DrawList::Pack(Color given) const {
  return Packed({given.r * color.r * tint.r, given.g * color.g * tint.g, given.b * color.b * tint.b,
      given.a * color.a * tint.a});
}

uint32_t DrawList::PackPlain(Color given) const {
  // Of color only the alpha is used, so letters, shadows and outlines with colors of their own
  // keep their hue and still fade along.
  return Packed({given.r * tint.r, given.g * tint.g, given.b * tint.b, given.a * color.a * tint.a});
}

void DrawList::AddQuads(const std::shared_ptr<Texture>& texture, std::span<const Quad> quads) {
  const Mat4 toScreen = view_.projection * matrix;
  quadCorners_.clear();
  for (const Quad& quad : quads) {
    const Vec4 left = toScreen[0] * quad.from.x + toScreen[3];
    const Vec4 right = toScreen[0] * quad.to.x + toScreen[3];
    const Vec4 bottom = toScreen[1] * quad.from.y, top = toScreen[1] * quad.to.y;
    const Vec2 &p = quad.pixelFrom, &q = quad.pixelTo, &a = quad.placeFrom, &b = quad.placeTo;
    quadCorners_.push_back({left + bottom, {p.x, p.y}, {a.x, a.y}, quad.color});
    quadCorners_.push_back({right + bottom, {q.x, p.y}, {b.x, a.y}, quad.color});
    quadCorners_.push_back({right + top, {q.x, q.y}, {b.x, b.y}, quad.color});
    quadCorners_.push_back({left + top, {p.x, q.y}, {a.x, b.y}, quad.color});
  }
  AddShapes(texture, quadCorners_, {}, 4);
}

// Convex shapes of 3 or 4 corners each. Without indices they follow each other.
void DrawList::AddShapes(const std::shared_ptr<Texture>& texture, std::span<Corner> corners,
    std::span<const uint16_t> indices, int cornersPerShape) {
  const Vec4 area = AreaOf(corners);
  // A packed color of 0 adds nothing, unless a material makes something else of it.
  const bool isClear =
      !material && std::ranges::all_of(corners, std::logical_not(), &Corner::color);
  if (isClear || IsOutOfSight(corners) || !Overlap(area, everywhere)) return;

  // Has to follow the test for sight: clamped depths no longer tell what is too near or too far.
  KeepWhole(corners);
  NoteShape(*texture, corners, indices, area);
  Batch& batch = BatchFor(texture, area);
  // Clipped shapes go one by one, since cutting may change their number of corners. One that is
  // cut away entirely still leaves its area in the batch.
  if (!clips_.empty()) {
    const size_t count = indices.empty() ? corners.size() : indices.size();
    std::array<Corner, 4> shape;
    for (size_t i = 0; i + cornersPerShape <= count; i += cornersPerShape) {
      for (int j = 0; j < cornersPerShape; ++j) {
        shape[j] = corners[indices.empty() ? i + j : indices[i + j]];
      }
      AddClipped(batch, {shape.data(), static_cast<size_t>(cornersPerShape)});
    }
    return;
  }

  const uint32_t first = static_cast<uint32_t>(corners_.size());
  corners_.insert(corners_.end(), corners.begin(), corners.end());
  if (!indices.empty()) {
    for (const uint16_t index : indices) batch.indices.push_back(first + index);
    return;
  }
  for (uint32_t i = 0; i < corners.size(); i += 4) {
    for (const uint16_t index : quadIndices) batch.indices.push_back(first + i + index);
  }
}

void DrawList::NoteShape(const Texture& texture, std::span<const Corner> corners,
    std::span<const uint16_t> indices, Vec4 area) {
  Digest looks;
  looks.Add(texture.number);
  // Shaders may show the time and whatever else their materials hold, and targets what a camera
  // sees.
  const bool changesByItself = material || texture.IsTarget();
  // The counter goes up each time and Begin does not reset it, so such a shape gets a new sum even
  // if nothing else has changed.
  looks.Add(changesByItself ? ++changes_ : 0);
  looks.Add(uint64_t{stencil_.value} << 8 | stencil_.mask);
  for (const ClipSides& clip : clips_) {
    for (const Vec3& side : clip) looks.Add(Vec2(side)), looks.Add(Vec2(side.z, 0));
  }
  const Vec2 steps = view_.pixels * 2.0f;  // nobody sees a quarter of a pixel
  for (const Corner& corner : corners) {
    // A width of 1000 pixels runs from -2000 to 2000, four steps to the pixel, so smaller moves
    // mostly leave the sum alone.
    looks.Add(glm::round(OnScreen(corner) * steps));
    looks.Add(corner.pixel);
    looks.Add(corner.color);
  }
  for (const uint16_t index : indices) looks.Add(index);
  shapes_.push_back({looks.Sum(), area});
}

void DrawList::AddClipped(Batch& batch, std::span<const Corner> shape) {
  std::vector<Corner> rest(shape.begin(), shape.end());
  for (const ClipSides& clip : clips_) {
    for (const Vec3& side : clip) {
      CutShape(rest, side);
      if (rest.empty()) return;
    }
  }
  const uint32_t first = static_cast<uint32_t>(corners_.size());
  corners_.insert(corners_.end(), rest.begin(), rest.end());
  // A fan around the first corner, which works because the shape stays convex. Five corners give 0
  // 1 2, 0 2 3 and 0 3 4.
  for (uint32_t i = 2; i < rest.size(); ++i) {
    batch.indices.insert(batch.indices.end(), {first, first + i - 1, first + i});
  }
}

// The latest batch that draws the same way, if nothing that came after it lies in this area.
DrawList::Batch& DrawList::BatchFor(const std::shared_ptr<Texture>& texture, Vec4 area) {
  for (size_t i = batchCount_; i-- > 0 && batchCount_ - i <= searchedBatches;) {
    Batch& batch = batches_[i];
    // Nothing may move across a change of masks.
    if (batch.kind != Batch::Kind::Draw) break;
    // Tested before the overlap, since joining at the end of a batch still draws above what it
    // holds.
    if (batch.texture == texture && batch.material == material && batch.stencil == stencil_) {
      batch.areas.push_back(area);
      return batch;
    }
    const auto overlaps = [&area](const Vec4& other) { return Overlap(area, other); };
    // Joining an older batch would put the shape beneath this one, which it has to cover.
    if (std::ranges::any_of(batch.areas, overlaps)) break;
  }
  Batch& batch = StartBatch(Batch::Kind::Draw, texture);
  batch.areas.push_back(area);
  return batch;
}

DrawList::Batch& DrawList::StartBatch(Batch::Kind kind, const std::shared_ptr<Texture>& texture) {
  // Batches left from before the last Begin or HideAll are used again; clearing their lists keeps
  // the memory.
  if (batchCount_ == batches_.size()) batches_.emplace_back();
  Batch& batch = batches_[batchCount_++];
  batch.kind = kind;
  batch.texture = texture;
  batch.material = material;
  batch.stencil = stencil_;
  batch.indices.clear();
  batch.areas.clear();
  return batch;
}
