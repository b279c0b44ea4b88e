#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/Texture.h"

// The letters that have been drawn, ready for the graphics card: App::State<GlyphAtlas>(). Each is
// drawn once for a size and an outline.
class GlyphAtlas {
 public:
  struct Letter {
    Rect pixels;  // in the texture, from its upper left corner
    Rect place;   // about the letter's origin, for a font size of 1; y upwards
    size_t texture = 0;
  };

  GlyphAtlas();

  // Outline: how far it reaches beyond the letter, for a font size of 1.
  const Letter& Find(uint32_t face, uint32_t glyph, float pixelSize, float outline);
  const std::shared_ptr<Texture>& At(size_t texture) const { return pages_[texture].texture; }

  // A place that is white all over.
  const std::shared_ptr<Texture>& White() const { return pages_[0].texture; }
  static constexpr Rect white{1, 1, 2, 2};

  void BeginFrame();  // forgets letters when they take too much room

 private:
  struct Key {
    uint32_t face, glyph, size, outline;
    auto operator<=>(const Key&) const = default;
  };
  struct Page {
    std::shared_ptr<Texture> texture;
    int x = 0, y = 0, rowHeight = 0;  // where the next letter goes
  };

  Letter Draw(const Key& key);
  Letter Store(int width, int height, std::vector<uint8_t> bytes);
  void AddPage();

  std::map<Key, Letter> letters_;
  std::vector<Page> pages_;
};
