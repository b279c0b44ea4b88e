/*
 * Draws letters with Cairo and packs them into large mask textures. Find looks a letter up by
 * face, glyph, size step and outline; a new one goes through Draw, which paints it, and Store,
 * which finds it a place on the last page. BeginFrame drops all pages and letters together once
 * there are too many, so letters and texture numbers from before that call must not be used after
 * it.
 */
#include "engine/GlyphAtlas.h"

#include <algorithm>
#include <cmath>

#include "engine/App.h"
#include "engine/FontsPango.h"

namespace {

constexpr int pageSize = 1024;
constexpr size_t mostPages = 6;  // a frame that needs more paints all its letters anew
constexpr int gap = 1;           // between letters: pixels beside them shine in at their edges

// Letters are drawn up to twice as large as they are seen: reduced by the graphics card they are
// smooth at any place, and one size serves a whole range. In quarters of a doubling.
constexpr float detail = 1.7f;
constexpr uint32_t largestSize = 4 * 8;  // 256 pixels

// For 20 pixels: 20 * 1.7 is 34, four times its logarithm is about 20.35, so the step is 21 and
// the letter is drawn at 2^(21/4), about 38 pixels. Steps run from 12 (8 pixels) to 32; larger
// text is enlarged from there.
uint32_t StepFor(float pixelSize) {
  const float step = std::ceil(4 * std::log2(std::max(pixelSize * detail, 8.0f)));
  return std::min<uint32_t>(step, largestSize);
}

}  // namespace

GlyphAtlas::GlyphAtlas() { AddPage(); }

void GlyphAtlas::AddPage() {
  pages_.push_back({Texture::Mask(pageSize, pageSize)});
  // The first page starts with a white square of 4 by 4. The place that users read lies one pixel
  // inside it, so smoothing finds only white around it.
  if (pages_.size() == 1) Store(4, 4, std::vector<uint8_t>(16, 255));
}

void GlyphAtlas::BeginFrame() {
  if (pages_.size() <= mostPages) return;
  // Letters name pages by number, so neither can go without the other.
  letters_.clear();
  pages_.clear();
  AddPage();
}

const GlyphAtlas::Letter& GlyphAtlas::Find(
    uint32_t face, uint32_t glyph, float pixelSize, float outline) {
  const Key key{face, glyph, StepFor(pixelSize), static_cast<uint32_t>(std::lround(outline * 256))};
  const auto known = letters_.find(key);
  // A map doesn't move its entries, so a reference stays good while other letters are added.
  return known != letters_.end() ? known->second : letters_.emplace(key, Draw(key)).first->second;
}

static auto MakeFont(const Fonts::Pango::Face& face, double size) {
  cairo_matrix_t matrix, identity;
  // Puts back the lean that FaceOf had separated from the size.
  cairo_matrix_init(&matrix, size, 0, face.slant * size, size, 0, 0);
  cairo_matrix_init_identity(&identity);
  cairo_font_options_t* options = cairo_font_options_create();
  cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
  cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
  const std::shared_ptr<cairo_scaled_font_t> font(
      cairo_scaled_font_create(face.face, &matrix, &identity, options), cairo_scaled_font_destroy);
  cairo_font_options_destroy(options);
  return font;
}

// One byte for each pixel, row by row.
static std::vector<uint8_t> Paint(
    cairo_scaled_font_t* font, const cairo_glyph_t& glyph, double outline, int width, int height) {
  cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, width, height);
  cairo_t* drawing = cairo_create(surface);
  cairo_set_scaled_font(drawing, font);
  if (outline > 0) {
    cairo_glyph_path(drawing, &glyph, 1);
    cairo_set_line_join(drawing, CAIRO_LINE_JOIN_ROUND);
    // Half of a line lies inside the letter, so it is twice as wide as the outline reaches. The
    // fill then covers the middle.
    cairo_set_line_width(drawing, 2 * outline);
    cairo_stroke_preserve(drawing);
    cairo_fill(drawing);
  } else {
    cairo_show_glyphs(drawing, &glyph, 1);
  }
  cairo_destroy(drawing);
  cairo_surface_flush(surface);

  std::vector<uint8_t> bytes(size_t(width) * height);
  const uint8_t* rows = cairo_image_surface_get_data(surface);
  const int stride = cairo_image_surface_get_stride(surface);
  for (int y = 0; y < height; ++y) {
    // Cairo may pad its rows, while the result has none: hence the copy row by row.
    std::copy_n(rows + size_t(y) * stride, width, &bytes[size_t(y) * width]);
  }
  cairo_surface_destroy(surface);
  return bytes;
}

GlyphAtlas::Letter GlyphAtlas::Draw(const Key& key) {
  const double size = std::exp2(key.size / 4.0);
  const double outline = key.outline / 256.0 * size;
  const auto font = MakeFont(App::State<Fonts>().pango().faces.at(key.face), size);
  cairo_glyph_t glyph{key.glyph, 0, 0};
  cairo_text_extents_t extents;
  cairo_scaled_font_glyph_extents(font.get(), &glyph, 1, &extents);
  // A space has nothing to paint. Its empty letter is still remembered by Find.
  if (extents.width <= 0 || extents.height <= 0) return {};

  // One more pixel on each side leaves room for the smooth edge.
  const int left = std::floor(extents.x_bearing - outline) - 1;
  const int top = std::floor(extents.y_bearing - outline) - 1;
  const int right = std::ceil(extents.x_bearing + extents.width + outline) + 1;
  const int bottom = std::ceil(extents.y_bearing + extents.height + outline) + 1;
  const int width = std::min(right - left, pageSize - 2 * gap);
  const int height = std::min(bottom - top, pageSize - 2 * gap);
  glyph.x = -left;
  glyph.y = -top;
  Letter letter = Store(width, height, Paint(font.get(), glyph, outline, width, height));
  const float unit = 1 / static_cast<float>(size);
  // Cairo counts y downwards: at size 32, a top of -25 and a height of 27 put the lower edge at 2,
  // which becomes -2/32 here.
  letter.place = {left * unit, -(top + height) * unit, width * unit, height * unit};
  return letter;
}

GlyphAtlas::Letter GlyphAtlas::Store(int width, int height, std::vector<uint8_t> bytes) {
  Page* page = &pages_.back();
  // With x at 1000, a letter 30 wide would end at 1031 with its gap, beyond 1024, and so starts a
  // new row below the tallest letter of this one.
  if (page->x + width + gap > pageSize) {
    page->x = 0;
    page->y += page->rowHeight;
    page->rowHeight = 0;
  }
  if (page->y + height + gap > pageSize) {
    AddPage();
    // The new page may have moved the others in memory, so the old pointer is no longer good.
    page = &pages_.back();
  }
  page->texture->WriteMask(page->x, page->y, width, height, std::move(bytes));

  Letter letter;
  letter.pixels = Rect(page->x, page->y, width, height);
  letter.texture = pages_.size() - 1;
  page->x += width + gap;
  page->rowHeight = std::max(page->rowHeight, height + gap);
  return letter;
}
