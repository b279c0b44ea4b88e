#pragma once

#include <string>
#include <string_view>
#include <vector>

// How pixels are coloured. Shaders are found by name and are the same for all Apps; their text
// stands in ShaderSources.cpp. docs/pictures.md shows how to add one.
struct Shader {
  static const Shader* Find(std::string_view name);  // null when there is none

  std::string_view name;
  std::string_view code;  // declares its properties and defines `vec4 Paint()`
  int passes = 1;         // the code is compiled once for each, with PASS defined as its number
};
