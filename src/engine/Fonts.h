#pragma once

#include <memory>
#include <string>
#include <string_view>

enum class Font;

// The game's own fonts, nothing that is installed: App::State<Fonts>().
class Fonts {
 public:
  Fonts();
  ~Fonts();

  // Languages like "ja" and "zh-Hant" share letters but not their shapes. Later layouts follow.
  void SetLanguage(const std::string& code);

  // ---- For layouts and letters
  struct Pango;
  Pango& pango() { return *pango_; }

  // First the one font that has all letters of a text, if there is one, then those for the rest.
  std::string FamiliesFor(std::string_view text, Font font) const;

 private:
  std::unique_ptr<Pango> pango_;
};
