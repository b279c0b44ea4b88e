/*
 * Holds the settings of two picture effects and the fades that change them. Each class names its
 * shader, writes its fields to a material, and tells through IsNeutral when the picture would stay
 * unchanged. Their defaults aren't neutral, so the effect shows until it is faded out.
 */
#pragma once

#include "presentation/EffectBase.h"

// An old television: a bulging picture with noise and lines.
class TVEffect : public EffectBase {
  COMPONENT(TVEffect, EffectBase)

 public:
  void FadeInTVEffect(float time, float distortionValue, float cubicDistortionValue,
      float scaleValue, float noiseIntenstyValue);
  // These goals are the values that IsNeutral tests; change both together.
  void FadeOutTVEffect(float time) { FadeInTVEffect(time, 0, 0, 1, 0); }
  // The fades call the setters with each new value.
  void SetDistortion(float value) { Distortion = value; }
  void SetCubicDistortion(float value) { CubicDistortion = value; }
  void SetScale(float value) { Scale = value; }
  void SetNoiseIntensity(float value) { NoiseIntensity = value; }

  bool IsNeutral() const override;

 private:
  void Update() override;
  std::string GetShaderName() const override { return "Custom/TV"; }
  void WriteProperties(Material& material) override;

  bool AutomaticPhase = true;  // the noise moves by itself
  // Moves on only while AutomaticPhase holds.
  float Phase = 0.5f;
  bool ConvertToGrayscale = false;
  float NoiseIntensity = 0.5f;
  float ScanlinesIntensity = 2;
  int ScanlinesCount = 768;
  float ScanlinesOffset = 0;
  bool VerticalScanlines = false;
  float Distortion = 0.2f;
  float CubicDistortion = 0.6f;
  float Scale = 0.8f;
};

// Dark corners. An offset of 1 leaves the picture as it is.
class VignetteTV : public EffectBase {
  COMPONENT(VignetteTV, EffectBase)

 public:
  void FadeInVigniette(float time, float vignietteOffset);
  void FadeOutVigniette(float time) { FadeInVigniette(time, 1); }
  void SetOffset(float value) { Offset = value; }

  // A fade out ends on 1, the smallest offset that counts as neutral.
  bool IsNeutral() const override { return Offset >= 1; }

 private:
  std::string GetShaderName() const override { return "Custom/Vignette TV"; }
  void WriteProperties(Material& material) override;

  float Size = 25;
  float Offset = 0.2f;
};
