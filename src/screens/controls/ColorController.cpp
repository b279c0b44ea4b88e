/*
 * Looks up a colour and a pattern by name in the ColorManager, once, and puts them on the image
 * or, without one, the colour on the text. The manager's Init must have run before, or the names
 * find nothing.
 */
#include "screens/controls/ColorController.h"

#include "engine/Image.h"
#include "engine/Text.h"

DESCRIBE(ColorController, repeater, category, colorName, patternRepeater, patternName)
OPTIONAL(ColorController, repeater)

template <class Repeater>
static std::string FirstName(
    const std::string& name, const Ref<Repeater>& repeater, ColorCategory category) {
  if (!name.empty()) return name;
  return repeater ? repeater->name : NameOf(category);
}

void ColorController::OnCreate() {
  const ColorManager& theme = *Manager::Get<ColorManager>();
  Image* image = Find<Image>();
  Graphic& target = image ? *image : static_cast<Graphic&>(Get<Text>());
  const Color color = theme.GetColorForName(FirstName(colorName, repeater, category));
  target.color = {color.r, color.g, color.b, target.color.a};

  const auto pattern = theme.GetMaterialForName(FirstName(patternName, patternRepeater, category));
  // A text takes no pattern, and an unknown name leaves the image's material as it is.
  if (image && pattern) image->SetMaterial(pattern);
}
