#pragma once

#include "engine/Describe.h"

// How the effects of the game gather and lose speed. Tweens have their own list, TweenEaseType, in
// another order.
enum class EaseType {
  Lerp,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InSine,
  OutSine,
  InOutSine,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InElastic,
  OutElastic,
  InOutElastic,
  InBack,
  OutBack,
  InOutBack,
  InBounce,
  OutBounce,
  InOutBounce
};
NAMES(EaseType, Lerp, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart,
    InOutQuart, InQuint, OutQuint, InOutQuint, InSine, OutSine, InOutSine, InExpo, OutExpo,
    InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack,
    InOutBack, InBounce, OutBounce, InOutBounce)

// The value on the way from one to another, when `value` (0 to 1) of the time has passed: at 0 and
// 1 it is exactly that end. Unclamped, other times run on along the curve. The duration stretches
// the time of the bounces; the amplitude is taken and changes none of the curves.
struct Easing {
  static float Ease(EaseType easeType, float from, float to, float value, bool clamp = true,
      float amplitude = 1, float amplitudeDuration = 1);
  static Vec2 EaseVector2(EaseType easeType, Vec2 from, Vec2 to, float value, bool clamp = true,
      float amplitude = 1, float amplitudeDuration = 1);
  static Vec3 EaseVector3(EaseType easeType, Vec3 from, Vec3 to, float value, bool clamp = true,
      float amplitude = 1, float amplitudeDuration = 1);
  static Color EaseColor(EaseType easeType, Color from, Color to, float value, bool clamp = true,
      float amplitude = 1, float amplitudeDuration = 1);
};
