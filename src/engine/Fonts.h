#pragma once

#include <memory>
#include <string>
#include <string_view>

enum class Font;

// The game's own fonts, nothing that is installed: App::State<Fonts>(). They lie in the content's
// folder fonts/; those that arrive while the game runs are used from then on.
class Fonts {
 public:
  Fonts();
  ~Fonts();

  // Languages like "ja" and "zh-TW" share letters but not their shapes. Texts follow at once.
  void SetLanguage(const std::string& code);
  const std::string& Language() const { return language_; }

  // Grows when texts must be set anew: for another language, or with new fonts.
  int Version();

  // ---- For layouts and letters
  struct Pango;
  Pango& pango();  // the fonts are read when they are first needed

  // First the one font that has all letters of a text, if there is one, then those for the rest.
  std::string FamiliesFor(std::string_view text, Font font);

 private:
  void ReadNew();

  std::string language_ = "en";
  int version_ = 1;
  std::unique_ptr<Pango> pango_;
};
