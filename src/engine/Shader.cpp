#include "engine/Shader.h"

#include <algorithm>
#include <iterator>

namespace {

// docs/pictures.md tells what is at hand in `Paint`. Colours are multiplied by their alpha.
constexpr Shader shaders[] = {
    {"Sprite", "vec4 Paint() { return Sample(uv) * color; }"},

    {"Custom/CharacterShader", "vec4 Paint() { return Sample(uv) * color; }"},

    // Light that is added to what lies behind it: sparks, rays.
    {"Additive", "vec4 Paint() { return vec4((Sample(uv) * color).rgb, 0.0); }"},

    // The same, as bright as _Brightness, which may be above 1: the flare of a lens.
    {"Flare", R"(
      uniform float _Brightness;
      vec4 Paint() { return vec4((Sample(uv) * color).rgb * _Brightness, 0.0); }
    )"},

    // A picture that goes on beyond its edges, and may run: see Material::SetTextureOffset. It
    // needs a file of its own.
    {"Tiled", R"(
      vec4 Paint() { return textureGrad(_MainTex, fract(uv), dFdx(uv), dFdy(uv)) * color; }
    )"},

    // A band of light that runs down the picture: it is still above at a _time of 0, below at 1.
    {"Scrolling", R"(
      uniform float _time;
      vec4 Paint() {
        float height = place.y + 0.25 * (place.x - 0.5);
        return Sample(uv) * color * smoothstep(0.3, 0.0, abs(height - mix(-0.45, 1.45, _time)));
      }
    )"},

    // What masks leave open.
    {"Mask", R"(
      vec4 Paint() {
        if (Sample(uv).a < 0.5) discard;
        return vec4(1.0);
      }
    )"},

    // Breathes between the picture's own colours and the glow's. The phase starts at -pi / 2, which
    // is the dark end; the speed is for who moves it.
    {"Glow", R"(
      uniform vec4 _GlowColor;
      uniform float _GlowSpeed;
      uniform float _TimePassed;
      vec4 Paint() {
        vec4 own = Sample(uv) * color;
        float strength = (0.5 + 0.5 * sin(_TimePassed)) * _GlowColor.a;
        vec3 light = _GlowColor.rgb * own.a * strength * 0.45;
        return vec4(min(own.rgb + light * (1.0 - 0.4 * own.rgb), own.a), own.a);
      }
    )"},

    // Rays of a low sun over the whole picture, as strong as _Controller.
    {"Splendor", R"(
      uniform float _Controller;
      uniform float _Time01;
      uniform float _Time0_100;
      const float turn = 6.2831853;
      vec4 Paint() {
        vec4 behind = Sample(uv);
        vec2 fromSun = place - vec2(0.25, -0.3);
        float angle = atan(fromSun.x, fromSun.y);
        float rays = 0.5 + 0.3 * sin(angle * 17.0 + turn * 7.0 * _Time0_100) +
                     0.2 * sin(angle * 41.0 - turn * 13.0 * _Time0_100);
        float warmth = rays * smoothstep(1.5, 0.2, length(fromSun));
        float pulse = 0.95 + 0.05 * sin(turn * _Time01);
        vec3 light = vec3(1.0, 0.86, 0.5) * warmth * pulse * _Controller;
        return vec4(behind.rgb + light * (1.0 - 0.6 * behind.rgb), behind.a);
      }
    )"},

    // An old television. Pass 1 and 3 lose the colours, 2 and 3 have upright lines.
    // _Params1: noise, strength of the lines, their number, their offset.
    // _Params2: phase of the noise, distortion, the same growing towards the corners, scale.
    {"Custom/TV", R"(
      uniform vec4 _Params1;
      uniform vec4 _Params2;
      float Noise(vec2 at) {
        return fract(sin(dot(at + fract(_Params2.x * 0.37), vec2(12.9898, 78.233))) * 43758.5453);
      }
      vec4 Paint() {
        vec2 fromMiddle = place - 0.5;
        float distance = dot(fromMiddle, fromMiddle);
        float bulge = 1.0 + distance * (_Params2.y + _Params2.z * sqrt(distance));
        vec2 at = 0.5 + fromMiddle * bulge * _Params2.w;
        if (at != clamp(at, 0.0, 1.0)) return vec4(0.0, 0.0, 0.0, 1.0);

        vec3 seen = Sample(at).rgb;
        seen *= mix(1.0, 0.5 + Noise(at), 0.6 * min(_Params1.x, 1.0));
        float along = PASS < 2 ? at.y : at.x;
        float line = 0.5 + 0.5 * sin(along * _Params1.z + _Params1.w);
        seen *= 1.0 - 0.1 * min(_Params1.y, 5.0) * line;
        if (PASS == 1 || PASS == 3) seen = vec3(dot(seen, vec3(0.299, 0.587, 0.114)));
        return vec4(seen, 1.0);
      }
    )",
        4},

    // Dark corners. _Params: how far the light reaches, how much is left in the dark (1: all).
    {"Custom/Vignette TV", R"(
      uniform vec4 _Params;
      vec4 Paint() {
        vec2 edge = place * (1.0 - place);
        float light = clamp(edge.x * edge.y * _Params.x + _Params.y, 0.0, 1.0);
        return vec4(Sample(uv).rgb * light, 1.0);
      }
    )"},

    // A colour that covers the picture where the texture is darker than the cutoff. Distorted, the
    // picture is pushed aside before it goes.
    {"Custom/CustomTransitions", R"(
      uniform sampler2D _TransitionTex;
      uniform vec4 _Color;
      uniform float _Distort;
      uniform float _Cutoff;
      uniform float _Fade;
      vec4 Paint() {
        vec4 rule = texture(_TransitionTex, place);
        vec2 push = _Distort > 0.5 ? (rule.rg - 0.5) * 2.0 * _Cutoff : vec2(0.0);
        vec4 behind = Sample(clamp(uv + push, 0.0, 1.0));
        const float softness = 0.02;
        float covered = smoothstep(rule.b - softness, rule.b, _Cutoff * (1.0 + softness) - softness);
        return vec4(mix(behind.rgb, _Color.rgb, covered * _Fade), 1.0);
      }
    )"},
};

}  // namespace

const Shader* Shader::Find(std::string_view name) {
  const auto found = std::ranges::find(shaders, name, &Shader::name);
  return found == std::end(shaders) ? nullptr : found;
}
