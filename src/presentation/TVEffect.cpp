/*
 * Fades the values of two picture effects and packs them into the vectors given to their
 * materials. The fades work through the setters, so WriteProperties hands over whatever value has
 * been reached. Fading out is fading in towards the values that IsNeutral looks for.
 */
#include "presentation/TVEffect.h"

#include "engine/App.h"
#include "engine/Tween.h"

DESCRIBE(TVEffect, AutomaticPhase, Phase, ConvertToGrayscale, NoiseIntensity, ScanlinesIntensity,
    ScanlinesCount, ScanlinesOffset, VerticalScanlines, Distortion, CubicDistortion, Scale,
    FadeOutTVEffect)
DESCRIBE(VignetteTV, Size, Offset, FadeOutVigniette)

static Timing FadeTiming(float seconds) {
  return {.seconds = seconds, .ease = TweenEaseType::easeOutCubic};
}

void TVEffect::FadeInTVEffect(float time, float distortionValue, float cubicDistortionValue,
    float scaleValue, float noiseIntenstyValue) {
  // One timing for all four, so that they reach their goals together.
  const Timing timing = FadeTiming(time);
  ChangeValue(*this, Distortion, distortionValue, Do(&TVEffect::SetDistortion), timing);
  ChangeValue(
      *this, CubicDistortion, cubicDistortionValue, Do(&TVEffect::SetCubicDistortion), timing);
  ChangeValue(*this, Scale, scaleValue, Do(&TVEffect::SetScale), timing);
  ChangeValue(*this, NoiseIntensity, noiseIntenstyValue, Do(&TVEffect::SetNoiseIntensity), timing);
}

bool TVEffect::IsNeutral() const {
  // The first three are compared exactly: the slightest remainder still counts as an effect.
  return Distortion == 0 && CubicDistortion == 0 && Scale == 1 && NoiseIntensity <= 0;
}

void TVEffect::Update() {
  if (!AutomaticPhase) return;
  // It grows by 0.25 a second and goes back to 1 after 10, so a round takes about 36 seconds.
  if (Phase > 10) Phase = 1;
  Phase += App::Current().frameTime / 4;
}

void TVEffect::WriteProperties(Material& material) {
  // Two switches make one pass number: grayscale with vertical lines is 1 + 2 = 3, neither is 0.
  material.pass = (ConvertToGrayscale ? 1 : 0) + (VerticalScanlines ? 2 : 0);
  material.SetVector("_Params1",
      {NoiseIntensity, ScanlinesIntensity, static_cast<float>(ScanlinesCount), ScanlinesOffset});
  material.SetVector("_Params2", {Phase, Distortion, CubicDistortion, Scale});
}

void VignetteTV::FadeInVigniette(float time, float vignietteOffset) {
  ChangeValue(*this, Offset, vignietteOffset, Do(&VignetteTV::SetOffset), FadeTiming(time));
}

void VignetteTV::WriteProperties(Material& material) {
  material.SetVector("_Params", {Size, Offset, 0, 0});
}
