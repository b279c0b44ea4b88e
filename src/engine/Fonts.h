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

  // Languages share letters but not their shapes: "ja", "zh-Hant". Texts laid out from now on
  // follow.
  void SetLanguage(const std::string& code);

  // Counts up when texts have to be laid out anew.
  int Version() const { return version_; }

  // ---- For layouts and letters
  struct Pango;
  Pango& pango() { return *pango_; }

  // One font for the whole of a text if there is one that has all its letters, with others behind
  // it.
  std::string FamiliesFor(std::string_view text, Font font) const;

 private:
  std::unique_ptr<Pango> pango_;
  int version_ = 0;
};
