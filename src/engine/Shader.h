#pragma once

#include <string_view>

// How pixels are coloured. Shaders are found by name and never change; their text stands in
// Shader.cpp, and docs/pictures.md shows how to add one.
struct Shader {
  static const Shader* Find(std::string_view name);  // null when there is none

  std::string_view name;
  std::string_view code;  // its properties, and `vec4 Paint()`
  int passes = 1;         // compiled once for each, with PASS standing for its number
};
