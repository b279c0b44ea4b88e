/*
 * Names the kinds of tween curve and declares the function that evaluates them. The numeric order
 * carries meaning: Eased uses the values before easeSpring as indices into a table, and handles
 * the later ones by name.
 */
#pragma once

#include "engine/Describe.h"

// How a change gathers and loses speed. Dialogue files store it by number.
enum class TweenEaseType {
  // Both run evenly, as both map to Lerp.
  notUsed, linear,
  easeOutQuad, easeInQuad, easeInOutQuad,
  easeInCubic, easeOutCubic, easeInOutCubic,
  easeInQuart, easeOutQuart, easeInOutQuart,
  easeInQuint, easeOutQuint, easeInOutQuint,
  easeInSine, easeOutSine, easeInOutSine,
  easeInExpo, easeOutExpo, easeInOutExpo,
  easeInCirc, easeOutCirc, easeInOutCirc,
  easeInBounce, easeOutBounce, easeInOutBounce,
  // Back stands before elastic here and after it in EaseType, so a number of one list can't be
  // cast to the other.
  easeInBack, easeOutBack, easeInOutBack,
  easeInElastic, easeOutElastic, easeInOutElastic,
  easeSpring, easeShake, punch,
  // Eased returns the fraction unchanged for these.
  once, clamp, pingPong, animationCurve
};
NAMES(TweenEaseType, notUsed, linear, easeOutQuad, easeInQuad, easeInOutQuad, easeInCubic,
    easeOutCubic, easeInOutCubic, easeInQuart, easeOutQuart, easeInOutQuart, easeInQuint,
    easeOutQuint, easeInOutQuint, easeInSine, easeOutSine, easeInOutSine, easeInExpo, easeOutExpo,
    easeInOutExpo, easeInCirc, easeOutCirc, easeInOutCirc, easeInBounce, easeOutBounce,
    easeInOutBounce, easeInBack, easeOutBack, easeInOutBack, easeInElastic, easeOutElastic,
    easeInOutElastic, easeSpring, easeShake, punch, once, clamp, pingPong, animationCurve)

// The changed fraction at a fraction of the time.
float Eased(TweenEaseType ease, float fraction);
