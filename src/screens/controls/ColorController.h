#pragma once

#include "screens/controls/ColorManager.h"

// Gives the image or text beside it a colour and a pattern of the theme when it is created. It
// stays as transparent as it was.
class ColorController : public Component {
  COMPONENT(ColorController, Component)

 private:
  void OnCreate() override;

  // A name counts before a repeater, and that before the category.
  Ref<ColorRepeater> repeater;
  ColorCategory category = ColorCategory::MAIN_COLOR;
  std::string colorName;
  Ref<PatternRepeater> patternRepeater;
  std::string patternName;
};
