#pragma once

#include <climits>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Describe.h"

enum class Font { Title, Body };  // titles and buttons; figures and sentences
NAMES(Font, Title, Body)
enum class HorizontalAlign { Left, Center, Right };  // Left is where the language begins its lines
NAMES(HorizontalAlign, Left, Center, Right)
enum class VerticalAlign { Top, Middle, Bottom };
NAMES(VerticalAlign, Top, Middle, Bottom)

// How a text looks. Lengths are art units.
struct TextStyle {
  RECORD(TextStyle)

  Font font = Font::Body;
  float size = 27;
  float smallestSize = 0;  // best fit: as large as the box allows, from here to `size`; 0 is off
  HorizontalAlign align = HorizontalAlign::Center;
  VerticalAlign verticalAlign = VerticalAlign::Middle;
  bool wraps = true;
  float lineSpacing = 1;
  bool richText = true;  // <b>, <i>, <br>, <color=#F2705F>, <size=40>; others are shown

  Color outline{0, 0, 0, 0};   // none by default
  float outlineWidth = 0.07f;  // of the size, on each side of the letters
  Color shadow{0, 0, 0, 0};    // the letters with their outline once more, below them
  Vec2 shadowOffset{0, -2};

  friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// With a sign of its own in place of broken bytes.
std::string ValidUtf8(std::string_view text);

// Where the letters of a valid text begin, in bytes. A letter is what a cursor may stand before: in
// Thai, or among emoji, it may be made of several signs.
std::vector<int> LetterStarts(const std::string& text);

// A text that has been set: its lines, their places, what was hit. It needs no window and no
// object.
//
//   const TextLayout layout("Ducks Wanted", {.font = Font::Title, .size = 42}, {400, 78});
//   list.AddText(layout, {-200, 39});
//
// Lengths are art units, places count from the box's upper left corner, y upwards (so below it they
// are negative).
class TextLayout {
 public:
  TextLayout() = default;
  // A box of 0 wide or high has no limit on that side and is as large as the text.
  TextLayout(std::string_view text, const TextStyle& style, Vec2 box = {0, 0});

  Vec2 Size() const { return size_; }  // of the text itself
  Vec2 Box() const { return box_; }
  float FontSize() const { return fontSize_; }  // what best fit has chosen
  int LineCount() const;
  int CharacterCount() const { return static_cast<int>(characterStarts_.size()); }  // without tags

  Rect CharacterRect(int index) const;
  float CursorPlace(int index) const;    // from the left, of a cursor before that character
  int CharacterAt(Vec2 point) const;     // before which a cursor is nearest
  std::string WordAt(Vec2 point) const;  // empty when there is none

  // For texts that appear letter by letter: only the first ones are drawn.
  int visibleCharacters = INT_MAX;

 private:
  friend class DrawList;

  struct Glyph {
    uint32_t face = 0, index = 0;
    float size = 0;
    Vec2 position{0};            // of its origin
    std::optional<Color> color;  // by a tag
    int character = 0;
  };
  void CollectCharacters();
  int CharacterOfByte(int byte) const;
  int ByteOf(int character) const;  // the end of the text for those beyond it

  TextStyle style_;
  Vec2 box_{0};
  Vec2 offset_{0};  // from the box to the layout's own zero
  Vec2 size_{0};
  float fontSize_ = 0;
  std::vector<Glyph> glyphs_;
  std::vector<int> characterStarts_;             // in the bytes of the text without tags
  std::shared_ptr<struct _PangoLayout> layout_;  // for questions that are seldom asked
};

// The layout of a text that is asked for again and again: set anew when something has changed.
class KeptLayout {
 public:
  TextLayout& Of(const std::string& text, const TextStyle& style, Vec2 box);

 private:
  TextLayout layout_;  // of these four:
  std::string text_;
  int fonts_ = 0;  // their version
  TextStyle style_;
  Vec2 box_{-1};
};
