#include "engine/Shader.h"

#include <algorithm>
#include <iterator>

namespace {

// See docs/pictures.md for what is at hand in `Paint`. All colours are multiplied by their alpha.
constexpr Shader shaders[] = {
    {"Sprite", "vec4 Paint() { return Sample(uv) * color; }"},

    // Light that is added to what lies behind it.
    {"Additive", "vec4 Paint() { return vec4((Sample(uv) * color).rgb, 0.0); }"},

    // What masks leave open.
    {"Mask", R"(
      vec4 Paint() {
        if (Sample(uv).a < 0.5) discard;
        return vec4(1.0);
      })"},
};

}  // namespace

const Shader* Shader::Find(std::string_view name) {
  const auto found = std::ranges::find(shaders, name, &Shader::name);
  return found == std::end(shaders) ? nullptr : found;
}
