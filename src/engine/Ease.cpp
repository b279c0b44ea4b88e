/*
 * Turns a tween's kind and elapsed fraction into the changed fraction. Kinds before easeSpring are
 * translated through a table and computed by Easing::Ease from 0 to 1. Three more are damped
 * swings made by Settle, and the rest pass the fraction through.
 */
#include "engine/Ease.h"

#include <cmath>
#include <iterator>
#include <numbers>

#include "engine/Easing.h"

namespace {

// In the order of TweenEaseType, as far as they are curves that both lists know.
constexpr EaseType sharedCurves[] = {
    EaseType::Lerp,
    EaseType::Lerp,
    EaseType::OutQuad,
    EaseType::InQuad,
    EaseType::InOutQuad,
    EaseType::InCubic,
    EaseType::OutCubic,
    EaseType::InOutCubic,
    EaseType::InQuart,
    EaseType::OutQuart,
    EaseType::InOutQuart,
    EaseType::InQuint,
    EaseType::OutQuint,
    EaseType::InOutQuint,
    EaseType::InSine,
    EaseType::OutSine,
    EaseType::InOutSine,
    EaseType::InExpo,
    EaseType::OutExpo,
    EaseType::InOutExpo,
    EaseType::InCirc,
    EaseType::OutCirc,
    EaseType::InOutCirc,
    EaseType::InBounce,
    EaseType::OutBounce,
    EaseType::InOutBounce,
    EaseType::InBack,
    EaseType::OutBack,
    EaseType::InOutBack,
    EaseType::InElastic,
    EaseType::OutElastic,
    EaseType::InOutElastic,
};
// Checks the length alone: two swapped entries would still compile and give the wrong curves.
static_assert(std::size(sharedCurves) == static_cast<size_t>(TweenEaseType::easeSpring));

// Swings about its target until it rests there.
float Settle(float fraction, float swings, float calm) {
  // The power shrinks the swing to nothing at 1. With 2 swings and calm 3, a quarter of the time
  // gives 1 + 0.75³, about 1.42.
  return 1 -
         std::pow(1 - fraction, calm) * std::cos(2 * std::numbers::pi_v<float> * swings * fraction);
}

}  // namespace

float Eased(TweenEaseType ease, float fraction) {
  const auto number = static_cast<size_t>(ease);
  if (number < std::size(sharedCurves)) {
    // Clamps the fraction by default; the cases below don't.
    return Easing::Ease(sharedCurves[number], 0, 1, fraction);
  }
  switch (ease) {
    case TweenEaseType::easeSpring: return Settle(fraction, 2, 3);
    case TweenEaseType::easeShake: return Settle(fraction, 5, 4);
    case TweenEaseType::punch: return Settle(fraction, 1, 2);
    default: return fraction;  // kinds of loops, not curves
  }
}
