#pragma once

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>

#include <vector>

#include "engine/Files.h"
#include "engine/Fonts.h"

// What lies behind Fonts; its headers are large and stay in the few files that set and draw
// letters.
struct Fonts::Pango {
  Pango();
  ~Pango();
  void Add(const Files& files, const ContentSource& source);
  void SetLanguage(const std::string& code);

  // The shape of a letter comes from a face; it is the same at every size.
  struct Face {
    cairo_font_face_t* face;
    double slant;
  };
  uint32_t FaceOf(PangoFont* font);      // its place in the list
  static float SizeOf(PangoFont* font);  // in art units

  FcConfig* config = nullptr;
  PangoFontMap* map = nullptr;
  PangoContext* context = nullptr;
  std::vector<Face> faces;
  std::string chineseJapaneseKorean;  // how the names of their fonts end
  size_t sourcesRead = 0;  // of the content
};
