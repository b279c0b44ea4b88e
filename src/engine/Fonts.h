#pragma once

#include <memory>
#include <string>

// The game's own fonts, nothing that is installed: App::State<Fonts>().
class Fonts {
 public:
  Fonts();
  ~Fonts();

  // Which letters a text is set in where languages share them ("zh-Hans", "ja"), and how it breaks.
  // Layouts made afterwards follow it.
  void SetLanguage(const std::string& code);

 private:
  friend class TextLayout;
  friend class GlyphAtlas;
  struct Pango;
  std::unique_ptr<Pango> pango_;
};
