/*
 * Init flattens the theme's lists into one map of colours and one of materials, and fills the
 * repeater assets on the way. The getters only look up and give a fallback for what they don't
 * find, so Init has to run before a lookup by name.
 */
#include "screens/controls/ColorManager.h"

#include <algorithm>

DESCRIBE(ColorRepeater, color)
DESCRIBE(PatternRepeater, pattern)
DESCRIBE_RECORD(CategoryToColor, category, color)
DESCRIBE_RECORD(ColorsConstruct, repeater, color)
DESCRIBE_RECORD(NamedColor, name, color)
DESCRIBE_RECORD(PatternConstruct, repeater, pattern)
DESCRIBE_RECORD(NamedPattern, name, pattern)
DESCRIBE(ColorManager, colors, colorsRepeaters, namedColors, patternRepeaters, namedPatterns)

// Later ones take the place of earlier ones of the same name.
void ColorManager::Init() {
  _name2Color.clear();
  _name2Pattern.clear();
  for (const auto& [repeater, color] : colorsRepeaters) {
    repeater->Init(color);
    _name2Color[repeater->name] = color;
  }
  for (int i = 0; i <= static_cast<int>(ColorCategory::TERTIARY_COLOR); ++i) {
    const auto category = static_cast<ColorCategory>(i);
    // A category without an entry is stored as black, so its name gives black too, and not the
    // white of an unknown name.
    _name2Color[NameOf(category)] = GetColorForCategory(category);
  }
  // Comes last, so a theme can override a repeater or a category by name; GetColorForCategory
  // still gives the colour from its own list.
  for (const auto& [name, color] : namedColors) _name2Color[name] = color;

  for (const auto& [repeater, pattern] : patternRepeaters) {
    repeater->Init(pattern);
    _name2Pattern[repeater->name] = pattern;
  }
  for (const auto& [name, pattern] : namedPatterns) _name2Pattern[name] = pattern;
}

Color ColorManager::GetColorForCategory(ColorCategory category) const {
  // Of two entries for one category, the first counts.
  const auto found = std::ranges::find(colors, category, &CategoryToColor::category);
  return found == colors.end() ? Color{0, 0, 0} : found->color;
}

Color ColorManager::GetColorForName(const std::string& name) const {
  const auto found = _name2Color.find(name);
  return found == _name2Color.end() ? Color{} : found->second;
}

Ref<Material> ColorManager::GetMaterialForName(const std::string& name) const {
  const auto found = _name2Pattern.find(name);
  return found == _name2Pattern.end() ? nullptr : found->second;
}
