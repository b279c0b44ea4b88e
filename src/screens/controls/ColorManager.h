/*
 * ColorManager holds a theme as lists, and its Init turns them into two maps, from name to colour
 * and from name to material. Init also writes each colour or material into its repeater asset,
 * where others can read it. Lookups by category search their list directly, while lookups by name
 * see what the last Init has stored.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Material.h"
#include "framework/Manager.h"

// A colour of the theme, for other assets to refer to. The ColorManager fills it.
class ColorRepeater : public Asset {
  COMPONENT(ColorRepeater, Asset)

 public:
  void Init(Color to) { color = to; }

  Color color;
};

// A material of the theme, passed on in the same way: the manager's Init sets it, and whoever
// refers to the asset reads it there.
class PatternRepeater : public Asset {
  COMPONENT(PatternRepeater, Asset)

 public:
  void Init(Ref<Material> to) { pattern = to; }

  Ref<Material> pattern;
};

// ColorManager::Init walks the values from 0 to TERTIARY_COLOR, so they must have no gaps and that
// one must stay last. A new category belongs in NAMES below as well, since its name is its key in
// the map.
enum class ColorCategory {
  MAIN_COLOR,
  SECONDARY_COLOR,
  HIGHLIGHT_COLOR,
  FONT_COLOR,
  THIRD_COLOR,
  SECONDARY_FONT_COLOR,
  FONT_COLOR_RED,
  FONT_COLOR_GREEN,
  FONT_COLOR_WHITE,
  DISABLED_COLOR,
  SC_COLOR,
  HEADER_FONT_COLOR,
  TERTIARY_COLOR
};
NAMES(ColorCategory, MAIN_COLOR, SECONDARY_COLOR, HIGHLIGHT_COLOR, FONT_COLOR, THIRD_COLOR,
    SECONDARY_FONT_COLOR, FONT_COLOR_RED, FONT_COLOR_GREEN, FONT_COLOR_WHITE, DISABLED_COLOR,
    SC_COLOR, HEADER_FONT_COLOR, TERTIARY_COLOR)

struct CategoryToColor {
  RECORD(CategoryToColor)
  ColorCategory category = ColorCategory::MAIN_COLOR;
  Color color;
};
// Init gives the colour to the repeater and also files it under the asset's name.
struct ColorsConstruct {
  RECORD(ColorsConstruct)
  Ref<ColorRepeater> repeater;
  Color color;
};
struct NamedColor {
  RECORD(NamedColor)
  std::string name;
  Color color;
};
struct PatternConstruct {
  RECORD(PatternConstruct)
  Ref<PatternRepeater> repeater;
  Ref<Material> pattern;
};
struct NamedPattern {
  RECORD(NamedPattern)
  std::string name;
  Ref<Material> pattern;
};

// The theme of a program: its colours and patterns by category and by name, so that another skin is
// another manager. What has a ColorController follows it.
class ColorManager : public Manager {
  COMPONENT(ColorManager, Manager)

 public:
  void Init() override;

  Color GetColorForCategory(ColorCategory category) const;  // black when the theme has none
  // Reads the asset itself, which has the theme's colour once Init has run.
  Color GetColorForCategory(const ColorRepeater& repeater) const { return repeater.color; }
  Ref<Material> GetCPatternForCategory(const PatternRepeater& repeater) const {
    return repeater.pattern;
  }
  Color GetColorForName(const std::string& name) const;             // white for an unknown name
  Ref<Material> GetMaterialForName(const std::string& name) const;  // null for an unknown name

 private:
  // TERTIARY_COLOR has no entry here, so it comes out black unless a theme adds one.
  std::vector<CategoryToColor> colors{{ColorCategory::MAIN_COLOR, {0.458f, 0.812f, 0.855f}},
      {ColorCategory::SECONDARY_COLOR, {0.761f, 0.635f, 0.537f}},
      {ColorCategory::HIGHLIGHT_COLOR, {0.82f, 0.855f, 0.506f}},
      {ColorCategory::FONT_COLOR, {0.134f, 0.134f, 0.134f}},
      {ColorCategory::THIRD_COLOR, {0.71f, 0.71f, 0.71f}},
      {ColorCategory::SECONDARY_FONT_COLOR, {0, 0, 0}},
      {ColorCategory::FONT_COLOR_RED, {0.9f, 0.134f, 0.134f}},
      {ColorCategory::FONT_COLOR_GREEN, {0.134f, 0.9f, 0.134f}},
      {ColorCategory::FONT_COLOR_WHITE, {1, 1, 1}},
      {ColorCategory::DISABLED_COLOR, {0.921f, 0.921f, 0.894f}},
      {ColorCategory::SC_COLOR, {1, 0.8f, 0.13f}},
      {ColorCategory::HEADER_FONT_COLOR, {1, 0.5f, 0.13f}}};
  std::vector<ColorsConstruct> colorsRepeaters;
  std::vector<NamedColor> namedColors;
  std::vector<PatternConstruct> patternRepeaters;
  std::vector<NamedPattern> namedPatterns;

  // Written by Init alone: a change to the lists above shows here after the next Init.
  std::map<std::string, Color> _name2Color;
  std::map<std::string, Ref<Material>> _name2Pattern;
};
