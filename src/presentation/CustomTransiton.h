#pragma once

#include "engine/Tween.h"
#include "presentation/EffectBase.h"

// A colour that spreads over the picture in the shape of a texture, from its dark parts to its
// bright ones. A transition that ends with a cutoff above 0 keeps the picture covered until the
// next one.
class CustomTransiton : public EffectBase {
  COMPONENT(CustomTransiton, EffectBase)

 public:
  // Without a texture the whole picture fades. onFinish is called with 0.
  void StartTransition(float duration, std::shared_ptr<Texture> tex, Color screenColor,
      float startCutoff, float endCutoff, float startAlpha, float endAlpha, bool distort,
      TweenEaseType tween, Callback<int> onFinish);
  void EndTransition() { scheduleFinish = true; }
  void Clear();  // at once, without calling back
  void SetCutoff(float value) { cutoff = value; }
  void SetAlpha(float value) { alpha = value; }

  bool IsNeutral() const override { return cutoff == 0 && !isTweening; }
  void Draw(const std::shared_ptr<Texture>& frame, const std::shared_ptr<Texture>& result) override;

 private:
  std::string GetShaderName() const override { return "Custom/CustomTransitions"; }
  void WriteProperties(Material& material) override;

  float cutoff = 0;  // how much of the texture's shades is covered
  float alpha = 0;   // of the colour
  Tween fading, spreading;
  bool isTweening = false;
  bool scheduleFinish = false;  // it ends when this frame is drawn
};
