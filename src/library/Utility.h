/*
 * Draws a random sign and gives colours as hex texts.
 */
#pragma once

#include "engine/App.h"
#include "engine/Random.h"

enum class ColorEnum { Blue, LightBlue, Pink, Violet, Red, Yellow, Green };

class Utility {
 public:
  static int DrawZeroOrOne() { return App::State<Random>().Below(2) ? 1 : -1; }  // never 0

  static const char* GetHexColorFromColorEnum(ColorEnum color) {
    // Must keep the order of ColorEnum, whose values are the indices. A number cast from outside
    // it gets the grey below.
    constexpr const char* colors[] = {
        "#6680FF", "#5DF6FF", "#FF75F7", "#D877FF", "#FF6464", "#FFC34C", "#A7FF6D"};
    const size_t index = static_cast<size_t>(color);
    return index < std::size(colors) ? colors[index] : "#707070";
  }
};
