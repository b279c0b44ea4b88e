/*
 * Sets up Fontconfig, Pango and Cairo with the fonts of the content, and picks the font families
 * for a text. The first call of pango() builds everything from the sources that are plain folders;
 * ReadNew then hands the remaining and later sources to Add, one by one. Both count along in
 * sourcesRead, which works because content only grows at its end. A changed language or added
 * fonts raise the version, by which others can tell that texts must be set anew. FaceOf gives
 * faces the numbers by which the letters are later drawn.
 */
#include "engine/Fonts.h"

#include <pango/pangofc-fontmap.h>

#include <algorithm>
#include <filesystem>

#include "engine/App.h"
#include "engine/FontsPango.h"
#include "engine/Log.h"
#include "engine/TextLayout.h"

namespace {

// In place of the first font that lacks a letter, the next one sets the whole text.
constexpr std::string_view titleFonts[] = {"Averia Serif GWF", "Noto Serif"};
constexpr std::string_view bodyFonts[] = {"Quicksand", "Noto Sans"};
// It begins with a comma because FamiliesFor puts it right after the first family.
constexpr std::string_view otherScripts =
    ", Noto Sans, Noto Sans Arabic, Noto Sans Hebrew, Noto Sans Thai, Noto Sans Devanagari";

// The ends of the names of fonts that Chinese, Japanese and Korean share.
constexpr std::pair<std::string_view, std::string_view> sharedLetters[] = {{"ja", " CJK JP"},
    {"ko", " CJK KR"}, {"zh-Hant", " CJK TC"}, {"zh-TW", " CJK TC"}, {"zh-HK", " CJK HK"},
    {"zh", " CJK SC"}};

// No font of the game has an italic form, so the upright one leans.
constexpr const char* slantForItalics =
    R"(<match target="font">
      <test name="slant"><const>roman</const></test>
      <test target="pattern" name="slant" compare="not_eq"><const>roman</const></test>
      <edit name="matrix" mode="assign">
        <times>
          <name>matrix</name>
          <matrix><double>1</double><double>0.2</double><double>0</double><double>1</double></matrix>
        </times>
      </edit>
    </match>)";

// Looks in the fonts found in folders and in those added by file. The first font whose first
// family name matches exactly answers for the family. The result belongs to the config: it must
// not be freed, nor used after the config is gone.
const FcCharSet* LettersOf(FcConfig* config, std::string_view family) {
  for (const FcSetName set : {FcSetSystem, FcSetApplication}) {
    const FcFontSet* fonts = FcConfigGetFonts(config, set);
    for (int i = 0; fonts && i < fonts->nfont; ++i) {
      FcChar8* name = nullptr;
      FcCharSet* letters = nullptr;
      FcPatternGetString(fonts->fonts[i], FC_FAMILY, 0, &name);
      FcPatternGetCharSet(fonts->fonts[i], FC_CHARSET, 0, &letters);
      if (name && letters && family == reinterpret_cast<const char*>(name)) return letters;
    }
  }
  return nullptr;
}

// An unknown family has no letters and fails even for an empty text. The text must be valid UTF-8,
// since the steps from letter to letter rely on its lead bytes.
bool HasAll(const FcCharSet* letters, std::string_view text) {
  if (!letters) return false;
  for (const char* at = text.data(); at < text.data() + text.size(); at = g_utf8_next_char(at)) {
    const gunichar letter = g_utf8_get_char(at);
    // Spaces and control characters draw nothing, so a font may lack them.
    if (g_unichar_isgraph(letter) && !FcCharSetHasChar(letters, letter)) return false;
  }
  return true;
}

// Whether one of the fonts has all that the language is written with.
bool HasLanguage(FcConfig* config, const std::string& code) {
  const auto* language = reinterpret_cast<const FcChar8*>(code.c_str());
  for (const FcSetName set : {FcSetSystem, FcSetApplication}) {
    const FcFontSet* fonts = FcConfigGetFonts(config, set);
    for (int i = 0; fonts && i < fonts->nfont; ++i) {
      FcLangSet* languages = nullptr;
      FcPatternGetLangSet(fonts->fonts[i], FC_LANG, 0, &languages);
      // A font for the same language in another territory counts too: one for "de" serves "de-AT".
      if (languages && FcLangSetHasLang(languages, language) != FcLangDifferentLang) return true;
    }
  }
  return false;
}

// The path goes into the XML settings, where an ampersand in a folder's name would break them.
std::string XmlOf(const std::filesystem::path& path) {
  char* text = g_markup_escape_text(path.c_str(), -1);
  std::string escaped = text;
  g_free(text);
  return escaped;
}

}  // namespace

Fonts::Fonts() = default;
// Defined here, where Pango is complete: the header only declares it, and the unique_ptr must be
// able to delete it.
Fonts::~Fonts() = default;

Fonts::Pango& Fonts::pango() {
  if (!pango_) {
    pango_ = std::make_unique<Pango>();
    pango_->SetLanguage(language_);
  }
  // The constructor may have stopped at a source without a folder, so even new fonts need this.
  // ReadNew uses pango_ directly, since a call of pango() from there would come back here.
  ReadNew();
  return *pango_;
}

int Fonts::Version() {
  // Fonts that have just arrived must count in this answer. Before the first use of pango() there
  // is nothing to do, as its constructor starts from the first source.
  ReadNew();
  return version_;
}

void Fonts::ReadNew() {
  const Files& files = App::Current().files;
  while (pango_ && pango_->sourcesRead < files.Content().size()) {
    const ContentSource& source = *files.Content()[pango_->sourcesRead++];
    // A source without fonts leaves the version alone, so texts aren't set anew for nothing.
    if (source.List("fonts").empty()) continue;
    pango_->Add(files, source);
    ++version_;
  }
}

void Fonts::SetLanguage(const std::string& code) {
  ++version_;
  language_ = code;
  // Without Pango the code only waits in language_, and pango() passes it on.
  if (pango_) pango_->SetLanguage(code);
}

std::string Fonts::FamiliesFor(std::string_view text, Font font) {
  const Pango& fonts = pango();
  const auto& own = font == Font::Title ? titleFonts : bodyFonts;
  const std::string shared = "Noto Sans" + fonts.chineseJapaneseKorean;
  const std::string sharedTitle = "Noto Serif" + fonts.chineseJapaneseKorean;  // it arrives later
  // If no family has all the letters, the second of the game's own fonts leads and the others fill
  // the gaps.
  std::string_view first = own[1];
  // A title in Japanese tries "Averia Serif GWF", "Noto Serif", "Noto Serif CJK JP" and "Noto Sans
  // CJK JP" in turn. The views point into the two strings above, which must outlive them.
  for (const std::string_view family :
      {own[0], own[1], std::string_view(font == Font::Title ? sharedTitle : shared),
          std::string_view(shared)}) {
    if (!HasAll(LettersOf(fonts.config, family), text)) continue;
    first = family;
    break;
  }
  return std::string(first) + std::string(otherScripts) + ", " + shared;
}

Fonts::Pango::Pango() {
  const Files& files = App::Current().files;
  std::string folders;
  for (const Files::Source& source : files.Content()) {
    const auto folder = source->PathOf("fonts");
    // Stopping here keeps the sources in order; sourcesRead then names the first one that is left
    // to ReadNew.
    if (!folder && !source->List("fonts").empty()) break;  // Add reads it, and what follows
    if (folder) folders += "<dir>" + XmlOf(*folder) + "</dir>";
    ++sourcesRead;
  }
  if (folders.empty()) {
    LogWarning("Content has no fonts, so texts are set in those of this device");
    config = FcInitLoadConfigAndFonts();
  } else {
    // Reading the fonts takes a moment; what was found is kept with the game's files.
    const std::string settings = "<fontconfig>" + folders + "<cachedir>" +
                                 XmlOf(files.data.path / "fonts") + "</cachedir>" +
                                 slantForItalics + "</fontconfig>";
    // A new config knows no folders, so the fonts installed on the device stay out.
    config = FcConfigCreate();
    FcConfigParseAndLoadFromMemory(
        config, reinterpret_cast<const FcChar8*>(settings.c_str()), FcTrue);
    FcConfigBuildFonts(config);
  }
  map = pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT);
  pango_fc_font_map_set_config(PANGO_FC_FONT_MAP(map), config);
  context = pango_font_map_create_context(map);

  // Letters are drawn at any size and place, so nothing is rounded to whole pixels.
  cairo_font_options_t* options = cairo_font_options_create();
  cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
  cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
  pango_cairo_context_set_font_options(context, options);
  cairo_font_options_destroy(options);
  pango_context_set_round_glyph_positions(context, false);
  // At 72 dots per inch a font of 20 points is 20 units high; at 96 it would be about 26.7.
  pango_cairo_context_set_resolution(context, 72);  // a point is an art unit
}

// Fonts are opened by their path, so one that has none yet is written beside the game's files.
void Fonts::Pango::Add(const Files& files, const ContentSource& source) {
  for (const std::string& font : source.List("fonts")) {
    auto path = source.PathOf(font);
    // The copy has the same name in the data folder, and its path is then asked there.
    if (!path && files.data.WriteWhole(font, source.Read(font).value_or(""))) {
      path = files.data.PathOf(font);
    }
    const auto* name = path ? reinterpret_cast<const FcChar8*>(path->c_str()) : nullptr;
    if (!name || !FcConfigAppFontAddFile(config, name))
      LogError(font + " is no font");
  }
  // Pango keeps the fonts it has already chosen, and must be told that the config knows more now.
  pango_fc_font_map_config_changed(PANGO_FC_FONT_MAP(map));
}

Fonts::Pango::~Pango() {
  // Gives back the references that FaceOf took.
  for (const Face& face : faces) cairo_font_face_destroy(face.face);
  g_object_unref(context);
  g_object_unref(map);
  FcConfigDestroy(config);
}

void Fonts::Pango::SetLanguage(const std::string& code) {
  // A lack is only logged; the language is set all the same.
  if (!HasLanguage(config, code)) LogWarning("No font has the letters of the language " + code);
  pango_context_set_language(context, pango_language_from_string(code.c_str()));
  const auto speaks = [&code](const auto& entry) { return code.starts_with(entry.first); };
  // The first match wins, so the longer codes stand before "zh": "zh-TW" gets " CJK TC", and
  // "zh-CN" falls through to " CJK SC".
  const auto found = std::ranges::find_if(sharedLetters, speaks);
  chineseJapaneseKorean = found == std::end(sharedLetters) ? " CJK SC" : found->second;
}

float Fonts::Pango::SizeOf(PangoFont* font) {
  cairo_matrix_t matrix;
  cairo_scaled_font_get_font_matrix(
      pango_cairo_font_get_scaled_font(PANGO_CAIRO_FONT(font)), &matrix);
  // A slant changes only xy, so yy is the plain size.
  return static_cast<float>(matrix.yy);
}

uint32_t Fonts::Pango::FaceOf(PangoFont* font) {
  cairo_scaled_font_t* scaled = pango_cairo_font_get_scaled_font(PANGO_CAIRO_FONT(font));
  cairo_font_face_t* face = cairo_scaled_font_get_font_face(scaled);
  cairo_matrix_t matrix;
  cairo_scaled_font_get_font_matrix(scaled, &matrix);
  // Dividing by the size leaves the lean alone: -4 at size 20 and -8 at size 40 both give -0.2,
  // and so share one place in the list.
  const double slant = matrix.xy / matrix.yy;

  for (size_t i = 0; i < faces.size(); ++i) {
    if (faces[i].face == face && faces[i].slant == slant) return i;
  }
  // The reference keeps the face alive, so its address can't come to mean another face. Entries
  // are only added, so the numbers given out stay valid.
  faces.push_back({cairo_font_face_reference(face), slant});
  return faces.size() - 1;
}
