/*
 * Sets styled text with Pango and tells where its letters, cursors and words lie. The constructor
 * mends the UTF-8, turns tags into markup, looks for a font size that fits, settles the line
 * breaks and then collects the glyphs. Later questions go to the same Pango layout, so its text
 * and width must stay as they were when offset_ was worked out. Pango counts in whole units with y
 * downwards and finds letters by byte; callers get floats with y upwards and count cursor places,
 * and characterStarts_ leads from one to the other.
 */
#include "engine/TextLayout.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <optional>
#include <span>

#include "engine/App.h"
#include "engine/FontsPango.h"

DESCRIBE_RECORD(TextStyle, font, size, smallestSize, align, verticalAlign, wraps, lineSpacing,
    richText, outline, outlineWidth, shadow, shadowOffset)

namespace {

struct FreeDescription {
  void operator()(PangoFontDescription* font) const { pango_font_description_free(font); }
};
using FontDescription = std::unique_ptr<PangoFontDescription, FreeDescription>;

// ---- Tags

struct Tag {
  std::string_view name, value;
  bool closes = false;
};

// Takes what stands between the angle brackets: `size="50%"` gives the name `size` and the value
// `50%`, without its quotes.
Tag ParseTag(std::string_view inner) {
  Tag tag;
  tag.closes = inner.starts_with('/');
  if (tag.closes) inner.remove_prefix(1);
  const size_t equals = inner.find('=');
  tag.name = inner.substr(0, equals);
  if (equals != std::string_view::npos) tag.value = inner.substr(equals + 1);
  if (tag.value.size() > 1 && tag.value.front() == '"') {
    tag.value = tag.value.substr(1, tag.value.size() - 2);
  }
  return tag;
}

// What stands for a tag in the markup of the layout; nothing when it is none of ours.
std::optional<std::string> MarkupOf(const Tag& tag, const TextStyle& style, float size) {
  // Pango has these two under the same names. The others become spans, which all close alike.
  for (const std::string_view plain : {"b", "i"}) {
    if (tag.name == plain) return (tag.closes ? "</" : "<") + std::string(plain) + ">";
  }
  if (tag.name == "br") return "\n";
  if (tag.name != "color" && tag.name != "size") return std::nullopt;
  if (tag.closes) return "</span>";

  if (tag.name == "color") {
    const std::string value(tag.value);
    PangoColor color;
    guint16 alpha;
    // The colour itself isn't used: this is a check, since the span below takes the value as text.
    if (!pango_color_parse_with_alpha(&color, &alpha, value.c_str())) return std::nullopt;
    return "<span foreground=\"" + value + "\">";
  }
  float wanted = std::atof(std::string(tag.value).c_str());
  // Both kinds shrink with the text. With a style size of 40 that had to go down to 20, `50%`
  // gives 10 and `30` gives 15.
  wanted *= tag.value.ends_with('%') ? size / 100 : size / style.size;
  // Asked this way round, it refuses NaN too, and the 0 that atof makes of a value without a
  // number.
  if (!(wanted > 0 && wanted < 1000)) return std::nullopt;
  return "<span size=\"" + std::to_string(std::lround(wanted * PANGO_SCALE)) + "\">";
}

std::string ToMarkup(const std::string& text, const TextStyle& style, float size) {
  std::string markup;
  for (size_t i = 0; i < text.size(); ++i) {
    // A bracket that opens no known tag is escaped alone, and the search goes on right behind it.
    // So in `a < b <i>c</i>` the first one finds the `>` of the `<i>`, is refused, and the `<i>`
    // is still found.
    const size_t end = text[i] == '<' ? text.find('>', i) : std::string::npos;
    if (end != std::string::npos) {
      const Tag tag = ParseTag(std::string_view(text).substr(i + 1, end - i - 1));
      if (const auto known = MarkupOf(tag, style, size)) {
        markup += *known;
        i = end;
        continue;
      }
    }
    // Unescaped, these would be read as markup. Letters of several bytes pass through byte by
    // byte.
    switch (text[i]) {
      case '<': markup += "&lt;"; break;
      case '>': markup += "&gt;"; break;
      case '&': markup += "&amp;"; break;
      default: markup += text[i];
    }
  }
  return markup;
}

// ---- Setting

std::vector<PangoLogAttr> SignsOf(const char* text) {
  // Pango wants one sign more than there are characters, for the end of the text: two letters need
  // three.
  std::vector<PangoLogAttr> signs(g_utf8_strlen(text, -1) + 1);
  pango_get_log_attrs(
      text, -1, -1, pango_language_get_default(), signs.data(), static_cast<int>(signs.size()));
  return signs;
}

// Offsets are in bytes, with `to` left out. The list takes over the attribute, so it isn't freed
// here.
void KeepTogether(PangoAttrList* attributes, guint from, guint to) {
  PangoAttribute* together = pango_attr_allow_breaks_new(false);
  together->start_index = from;
  together->end_index = to;
  pango_attr_list_insert(attributes, together);
}

// No line ends with a word of one letter, or with the first word of a new sentence: it goes with
// the next one.
void KeepWithNextWord(const char* text, PangoAttrList* attributes) {
  int letters = 0;
  bool isFirst = false;
  const char* at = text;
  for (const PangoLogAttr& sign : SignsOf(text)) {
    // The very first word of the text is left out: only later sentences hold on to theirs.
    if (sign.is_sentence_start && at != text) isFirst = true;
    if (sign.is_word_start) letters = 0;
    if (sign.is_word_end) {
      const bool hasNext = sign.is_white && *at;  // the text's end is white as well
      if (hasNext && (isFirst || letters == 1)) {
        // The range holds the space and the first letter of the next word, as the line would break
        // between them. In `a cat` these are bytes 1 to 3.
        KeepTogether(attributes, at - text, g_utf8_next_char(g_utf8_next_char(at)) - text);
      }
      isFirst = false;
    }
    ++letters;
    at = g_utf8_next_char(at);
  }
}

// Runs again for each font size that is tried, because tags are turned into sizes that depend on
// it.
void SetText(PangoLayout* layout, const std::string& text, const TextStyle& style, float size) {
  char* plain = nullptr;
  PangoAttrList* attributes = nullptr;
  // Tags that are left open or cross each other: then the text is shown as it is.
  const bool hasTags = style.richText && text.find('<') != std::string::npos &&
                       pango_parse_markup(ToMarkup(text, style, size).c_str(), -1, 0, &attributes,
                           &plain, nullptr, nullptr);
  // Markup that fails leaves both pointers null: the list is made here, and g_free accepts the
  // null text.
  if (!hasTags) attributes = pango_attr_list_new();
  pango_layout_set_text(layout, hasTags ? plain : text.c_str(), -1);
  // Reads the text back from the layout, since attributes count its bytes without the tags.
  KeepWithNextWord(pango_layout_get_text(layout), attributes);
  pango_layout_set_attributes(layout, attributes);
  // The layout keeps its own reference.
  pango_attr_list_unref(attributes);
  g_free(plain);
}

float ToUnits(int pango) { return static_cast<float>(pango) / PANGO_SCALE; }

// Measures the logical rectangle, with full line heights, rather than the ink of the letters.
Vec2 SizeOf(PangoLayout* layout) {
  PangoRectangle place;
  pango_layout_get_extents(layout, nullptr, &place);
  return {ToUnits(place.width), ToUnits(place.height)};
}

// Whether the layout stays in its box without breaking a word.
bool Fits(PangoLayout* layout, Vec2 box) {
  // While lines break only between words, a word that is too long shows as a width beyond the box.
  const Vec2 size = SizeOf(layout);
  constexpr float rounding = 0.01f;
  // A side of 0 sets no limit.
  return (box.x <= 0 || size.x <= box.x + rounding) && (box.y <= 0 || size.y <= box.y + rounding);
}

// Two lines break between two sentences where both parts have room, and neither is much shorter.
bool BreakBetweenSentences(PangoLayout* layout, float width) {
  if (pango_layout_get_line_count(layout) != 2) return false;
  const char* text = pango_layout_get_text(layout);
  // On a single line, the x of a sentence's start tells how long the parts before and after it
  // are.
  pango_layout_set_width(layout, -1);
  const float whole = SizeOf(layout).x;
  // The longer part has to fit the width and take at most three quarters of the whole. For a text
  // of 400 in a width of 320 the limit is 300: a break at 100 will do, one at 80 leaves 320 and
  // won't.
  float longest = std::min(width, whole * 3 / 4);
  guint second = 0;  // where it begins
  // More than one line without a width means that the text has line ends of its own; then nothing
  // is moved.
  if (pango_layout_get_line_count(layout) == 1) {
    const char* at = text;
    for (const PangoLogAttr& sign : SignsOf(text)) {
      if (sign.is_sentence_start) {
        PangoRectangle place;
        pango_layout_index_to_pos(layout, static_cast<int>(at - text), &place);
        const float longer = std::max(ToUnits(place.x), whole - ToUnits(place.x));
        // Each find lowers the limit, so the most even break wins. The start of the text can't, as
        // its longer part is the whole; this lets 0 stand for none.
        if (longer <= longest) longest = longer, second = at - text;
      }
      at = g_utf8_next_char(at);
    }
  }
  // Set back in either case: the caller goes on with this width when no break was found.
  pango_layout_set_width(layout, std::lround(width * PANGO_SCALE));
  if (second == 0) return false;

  // Where two of these attributes meet, a line may break: those for single words have to go.
  PangoAttrList* attributes = pango_attr_list_copy(pango_layout_get_attributes(layout));
  const auto keepsTogether = [](PangoAttribute* attribute, gpointer) -> gboolean {
    return attribute->klass->type == PANGO_ATTR_ALLOW_BREAKS;
  };
  // The filter takes the matching attributes out and returns them in a list of their own, which is
  // dropped at once.
  pango_attr_list_unref(pango_attr_list_filter(attributes, keepsTogether, nullptr));
  // With each part held together, the one place left to break is where they meet.
  KeepTogether(attributes, 0, second);
  KeepTogether(attributes, second, strlen(text));
  pango_layout_set_attributes(layout, attributes);
  pango_attr_list_unref(attributes);
  return true;
}

// Breaks the lines a little earlier where the last one would hold hardly more than a word. Returns
// the width that they have.
float AvoidLonelyWord(PangoLayout* layout, float width) {
  constexpr float shortest = 0.33f;  // of the width
  const int lines = pango_layout_get_line_count(layout);
  PangoRectangle last;
  pango_layout_line_get_extents(pango_layout_get_line_readonly(layout, lines - 1), nullptr, &last);
  // In a width of 300, a last line of up to 99 counts as lonely.
  if (lines < 2 || ToUnits(last.width) > shortest * width) return width;

  // Halves the gap until it is at most 2. `wide` holds a width known to keep the number of lines,
  // at first the given one; `narrow` is at first half of it, so 300 begins with a try at 225.
  float narrow = width / 2, wide = width;
  while (wide - narrow > 2) {
    const float middle = (narrow + wide) / 2;
    pango_layout_set_width(layout, std::lround(middle * PANGO_SCALE));
    // The size is asked as well, since a long word can stick out of a narrow line without adding
    // another.
    const bool isSame = pango_layout_get_line_count(layout) == lines && SizeOf(layout).x <= middle;
    (isSame ? wide : narrow) = middle;
  }
  // The last width tried may have been one that failed.
  pango_layout_set_width(layout, std::lround(wide * PANGO_SCALE));
  return wide;
}

// The values 0, 1 and 2 become 0, 0.5 and 1 of the free room, so the order of the enumerators
// matters.
float ShareBefore(HorizontalAlign align) { return static_cast<int>(align) * 0.5f; }
float ShareAbove(VerticalAlign align) { return static_cast<int>(align) * 0.5f; }

PangoAlignment ToPango(HorizontalAlign align) {
  switch (align) {
    case HorizontalAlign::Left: return PANGO_ALIGN_LEFT;
    case HorizontalAlign::Center: return PANGO_ALIGN_CENTER;
    case HorizontalAlign::Right: return PANGO_ALIGN_RIGHT;
  }
  return PANGO_ALIGN_LEFT;
}

// Gives the byte at which each letter begins as a reader sees it: an e followed by a combining
// accent is one place, not two. The signs must include the one for the end.
std::vector<int> CursorPlaces(const char* text, std::span<const PangoLogAttr> signs) {
  std::vector<int> places;
  const char* at = text;
  for (const PangoLogAttr& sign : signs.first(signs.size() - 1)) {  // the last one is the end
    if (sign.is_cursor_position) places.push_back(static_cast<int>(at - text));
    at = g_utf8_next_char(at);
  }
  return places;
}

std::optional<Color> ColorOf(const PangoGlyphItem& run) {
  std::optional<Color> color;
  float alpha = 1;
  // Colour and alpha are separate attributes and may come in either order, so alpha is put in
  // after the loop. Without a colour the run has none of its own.
  for (GSList* entry = run.item->analysis.extra_attrs; entry; entry = entry->next) {
    const auto* attribute = static_cast<const PangoAttribute*>(entry->data);
    if (attribute->klass->type == PANGO_ATTR_FOREGROUND) {
      const PangoColor value = reinterpret_cast<const PangoAttrColor*>(attribute)->color;
      color = Color{value.red / 65535.0f, value.green / 65535.0f, value.blue / 65535.0f};
    } else if (attribute->klass->type == PANGO_ATTR_FOREGROUND_ALPHA) {
      alpha = reinterpret_cast<const PangoAttrInt*>(attribute)->value / 65535.0f;
    }
  }
  if (color) color->a = alpha;
  return color;
}

}  // namespace

// Broken bytes are replaced, because the g_utf8 functions used here step through the text without
// checking it. The result belongs to GLib, hence the copy and g_free.
std::string ValidUtf8(std::string_view text) {
  char* valid = g_utf8_make_valid(text.data(), text.size());
  std::string copy = valid;
  g_free(valid);
  return copy;
}

// Expects valid UTF-8: unlike the constructor, it mends nothing.
std::vector<int> LetterStarts(const std::string& text) {
  return CursorPlaces(text.c_str(), SignsOf(text.c_str()));
}

TextLayout::TextLayout(std::string_view given, const TextStyle& style, Vec2 box)
    : style_(style), box_(box), fontSize_(style.size) {
  const std::string text = ValidUtf8(given);
  Fonts& fonts = App::State<Fonts>();
  layout_.reset(pango_layout_new(fonts.pango().context), g_object_unref);
  PangoLayout* layout = layout_.get();

  FontDescription font(pango_font_description_new());
  pango_font_description_set_family(font.get(), fonts.FamiliesFor(text, style.font).c_str());
  pango_font_description_set_weight(font.get(), PANGO_WEIGHT_BOLD);
  // Font and text are set together, or sizes in tags would stay those of the size tried before.
  const auto setSize = [&](float size) {
    fontSize_ = size;
    pango_font_description_set_absolute_size(font.get(), size * PANGO_SCALE);
    pango_layout_set_font_description(layout, font.get());
    SetText(layout, text, style, size);
  };

  const bool wraps = style.wraps && box.x > 0;
  if (wraps) pango_layout_set_width(layout, std::lround(box.x * PANGO_SCALE));
  if (style.lineSpacing != 1) pango_layout_set_line_spacing(layout, style.lineSpacing);
  pango_layout_set_alignment(layout, ToPango(style.align));
  setSize(style.size);

  if (style.smallestSize > 0 && style.smallestSize < style.size && !Fits(layout, box)) {
    // Between a size that fits (or is the last resort) and one that doesn't.
    float fitting = style.smallestSize, tooLarge = style.size;
    // From 20 and 40 it tries 30, then 25 or 35, and stops after six tries with less than half a
    // unit between them.
    while (tooLarge - fitting > 0.5f) {
      const float middle = (fitting + tooLarge) / 2;
      setSize(middle);
      (Fits(layout, box) ? fitting : tooLarge) = middle;
    }
    // The last try may have been too large.
    setSize(fitting);
  }
  // A word that is too long even so is broken rather than cut.
  if (wraps && SizeOf(layout).x > box.x) pango_layout_set_wrap(layout, PANGO_WRAP_WORD_CHAR);

  // Sentences come first; only when they settle nothing may the lines be narrowed for a lonely
  // word. Text that doesn't wrap skips both.
  const bool isSettled = !wraps || BreakBetweenSentences(layout, box.x);
  const float width = isSettled ? box.x : AvoidLonelyWord(layout, box.x);

  // Where the text lies in its box. Lines that wrap are aligned by the layout already.
  const Vec2 size = SizeOf(layout);
  // A side without a limit takes the text's own size, which leaves no room to share out on that
  // side.
  box_ = {box.x > 0 ? box.x : size.x, box.y > 0 ? box.y : size.y};
  float before = ShareBefore(style.align);
  if (pango_layout_get_direction(layout, 0) == PANGO_DIRECTION_RTL) before = 1 - before;
  // For wrapped lines just the room that narrowing left is shared: centred in a box of 300 and
  // narrowed to 260, they move by 20. Down is negative here.
  offset_ = {before * (box_.x - (wraps ? width : size.x)),
      -ShareAbove(style.verticalAlign) * (box_.y - size.y)};
  size_ = size;
  CollectCharacters();
}

// The starts have to be there before the glyphs, as CharacterOfByte looks them up. Then each run,
// a stretch in one font, gives its glyphs a place, a colour and the letter they belong to.
void TextLayout::CollectCharacters() {
  PangoLayout* layout = layout_.get();
  int count = 0;
  const PangoLogAttr* signs = pango_layout_get_log_attrs_readonly(layout, &count);
  characterStarts_ =
      CursorPlaces(pango_layout_get_text(layout), {signs, static_cast<size_t>(count)});

  Fonts::Pango& fonts = App::State<Fonts>().pango();
  PangoLayoutIter* line = pango_layout_get_iter(layout);
  do {
    const PangoGlyphItem* run = pango_layout_iter_get_run_readonly(line);
    // A null run marks the end of a line; `continue` still moves on through the loop's condition.
    if (!run) continue;
    PangoRectangle place;
    pango_layout_iter_get_run_extents(line, nullptr, &place);
    const int baseline = pango_layout_iter_get_baseline(line);
    const uint32_t face = fonts.FaceOf(run->item->analysis.font);
    const float runSize = fonts.SizeOf(run->item->analysis.font);
    const std::optional<Color> color = ColorOf(*run);
    int x = place.x;
    for (int i = 0; i < run->glyphs->num_glyphs; ++i) {
      const PangoGlyphInfo& info = run->glyphs->glyphs[i];
      const Vec2 origin{
          ToUnits(x + info.geometry.x_offset), -ToUnits(baseline + info.geometry.y_offset)};
      // Comes before the check below, so that glyphs without a picture still take up their width.
      x += info.geometry.width;
      if (info.glyph == PANGO_GLYPH_EMPTY || info.glyph & PANGO_GLYPH_UNKNOWN_FLAG) continue;
      // Clusters count bytes from the start of the run, and the item's offset counts from the
      // start of the text.
      const int character = CharacterOfByte(run->item->offset + run->glyphs->log_clusters[i]);
      glyphs_.push_back({face, info.glyph, runSize, offset_ + origin, color, character});
    }
  } while (pango_layout_iter_next_run(line));
  pango_layout_iter_free(line);
}

int TextLayout::LineCount() const {
  return layout_ ? pango_layout_get_line_count(layout_.get()) : 0;
}

// Finds the last start that isn't behind the byte: with starts 0, 1 and 3, byte 2 belongs to
// character 1.
int TextLayout::CharacterOfByte(int byte) const {
  return static_cast<int>(
             std::ranges::upper_bound(characterStarts_, byte) - characterStarts_.begin()) -
         1;
}

// An index at the count or beyond gives the end of the text, where a cursor stands behind the last
// letter.
int TextLayout::ByteOf(int character) const {
  return character < CharacterCount()
             ? characterStarts_[std::max(character, 0)]
             : static_cast<int>(strlen(pango_layout_get_text(layout_.get())));
}

Rect TextLayout::CharacterRect(int index) const {
  if (!layout_) return {};
  const int byte = ByteOf(index);
  PangoRectangle place;
  pango_layout_index_to_pos(layout_.get(), byte, &place);
  // Where text runs to the left, a character begins at its right edge.
  const int left = std::min(place.x, place.x + place.width);
  // Pango gives the upper edge, measured downwards, while the Rect begins at its lower edge.
  return {offset_.x + ToUnits(left), offset_.y - ToUnits(place.y + place.height),
      ToUnits(std::abs(place.width)), ToUnits(place.height)};
}

float TextLayout::CursorPlace(int index) const {
  if (!layout_) return 0;
  PangoRectangle place;
  pango_layout_get_cursor_pos(layout_.get(), ByteOf(index), &place, nullptr);
  return offset_.x + ToUnits(place.x);
}

int TextLayout::CharacterAt(Vec2 point) const {
  if (!layout_) return 0;
  const Vec2 place = (point - offset_) * static_cast<float>(PANGO_SCALE);
  int byte = 0, after = 0;
  pango_layout_xy_to_index(layout_.get(), place.x, -place.y, &byte, &after);
  // `after` is above 0 when the point lies in the later half of a letter: the cursor then goes
  // behind it. A point outside the text has been moved to the nearest place.
  return CharacterOfByte(byte) + (after > 0 ? 1 : 0);
}

std::string TextLayout::WordAt(Vec2 point) const {
  if (!layout_) return {};
  const Vec2 place = (point - offset_) * static_cast<float>(PANGO_SCALE);
  int byte = 0, after = 0;
  // Unlike in CharacterAt, a point outside the text counts as no hit.
  if (!pango_layout_xy_to_index(layout_.get(), place.x, -place.y, &byte, &after)) return {};

  int count = 0;
  const PangoLogAttr* letters = pango_layout_get_log_attrs_readonly(layout_.get(), &count);
  const char* text = pango_layout_get_text(layout_.get());
  // The signs go by Unicode characters, not by cursor places, so CharacterOfByte would give the
  // wrong index here.
  const int hit = static_cast<int>(g_utf8_pointer_to_offset(text, text + byte));
  // In `the cat`, a hit on the a is 5; start goes back to 4 and end on to 7.
  int start = hit, end = hit + 1;
  while (start > 0 && !letters[start].is_word_start) --start;
  while (end < count - 1 && !letters[end].is_word_end) ++end;
  // Between two words the search for a start runs over the end of the one before.
  for (int i = start + 1; i <= hit; ++i) {
    if (letters[i].is_word_end) return {};
  }
  // The search can also stop at 0 where no word begins, as with a space at the front.
  if (!letters[start].is_word_start) return {};
  return std::string(g_utf8_offset_to_pointer(text, start), g_utf8_offset_to_pointer(text, end));
}

TextLayout& KeptLayout::Of(const std::string& text, const TextStyle& style, Vec2 box) {
  const int fonts = App::State<Fonts>().Version();
  // Compares with the box that was asked for, not the filled-in one of the layout. The fonts'
  // version counts too, since the same text may be set differently with other fonts.
  if (box != box_ || text != text_ || style != style_ || fonts != fonts_) {
    // Made before the rest is stored: should it throw, the next call tries again. A reference from
    // an earlier call now shows the new layout.
    layout_ = TextLayout(text, style, box);
    text_ = text;
    style_ = style;
    box_ = box;
    fonts_ = fonts;
  }
  return layout_;
}
