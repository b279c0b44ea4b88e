/*
 * Runs two tweens of equal length, one for the alpha and one for the cutoff, and hands both values
 * to the shader at each draw. The end of the cutoff tween calls onFinish, then leaves the stop to
 * Draw.
 */
#include "presentation/CustomTransiton.h"

#include <utility>

DESCRIBE(CustomTransiton)

void CustomTransiton::StartTransition(float duration, std::shared_ptr<Texture> tex,
    Color screenColor, float startCutoff, float endCutoff, float startAlpha, float endAlpha,
    bool distort, TweenEaseType tween, Callback<int> onFinish) {
  if (!tex) tex = Texture::FromPixels(Pixels(1, 1, {0, 0, 0, 1}));
  Material& material = GetMaterial();
  material.SetTexture("_TransitionTex", std::move(tex));
  material.SetColor("_Color", screenColor);
  material.SetFloat("_Distort", distort ? 1 : 0);

  isTweening = true;
  // A stop still pending from the last transition must not end this one.
  scheduleFinish = false;
  const Timing timing{.seconds = duration, .ease = tween};
  fading = ChangeValue(*this, startAlpha, endAlpha, Do(&CustomTransiton::SetAlpha), timing);
  spreading = ChangeValue(
      *this, startCutoff, endCutoff, Do(&CustomTransiton::SetCutoff), timing, Do([this, onFinish] {
        onFinish(0);
        EndTransition();
      }));
}

void CustomTransiton::Clear() {
  fading.Cancel();
  spreading.Cancel();
  cutoff = 0;
  isTweening = false;
}

void CustomTransiton::WriteProperties(Material& material) {
  material.SetFloat("_Cutoff", cutoff);
  material.SetFloat("_Fade", alpha);
}

void CustomTransiton::Draw(
    const std::shared_ptr<Texture>& frame, const std::shared_ptr<Texture>& result) {
  EffectBase::Draw(frame, result);
  // Cleared after the drawing, so the last values are drawn before IsNeutral goes by the cutoff
  // alone.
  if (std::exchange(scheduleFinish, false)) isTweening = false;
}
