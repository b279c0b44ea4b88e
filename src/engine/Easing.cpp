/*
 * Computes a value between two ends along a chosen curve. Ease settles the exact ends first, then
 * looks up a function by the number of the EaseType and scales its result to the span. Most curves
 * are built from an "in" form by the Out and InOut templates; the bounces start from the "out"
 * form and also take a duration. The vector and colour versions run Ease once for each component.
 */
#include "engine/Easing.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

namespace {

constexpr float pi = std::numbers::pi_v<float>;

// Each curve gives the changed part of the way, from 0 to 1, for a time from 0 to 1.
using SimpleEaseFunction = float (*)(float time);
using AmplitudeEaseFunction = float (*)(float time, float amplitude, float duration);

template <int power>
float In(float t) {
  // The power of t by repeated multiplication; In<1> is t itself, and so serves as Lerp.
  float product = t;
  for (int i = 1; i < power; ++i) product *= t;
  return product;
}

float InSine(float t) { return 1 - std::cos(t * pi / 2); }
float InOutSine(float t) { return (1 - std::cos(t * pi)) / 2; }
// The power alone would give about 0.001 at 0, so the start is set apart.
float InExpo(float t) { return t == 0 ? 0 : std::exp2(10 * (t - 1)); }
// Beyond 1, which unclamped times can reach, the root would be of a negative number; max keeps it
// at 0.
float InCirc(float t) { return 1 - std::sqrt(std::max(0.0f, 1 - t * t)); }

constexpr float overshoot = 1.70158f;
// Goes below 0 before it rises: with the plain overshoot, half the time gives about -0.088.
float InBackBy(float t, float back) { return t * t * ((back + 1) * t - back); }
float InBack(float t) { return InBackBy(t, overshoot); }
float InBackOfHalf(float t) { return InBackBy(t, overshoot * 1.525f); }

// A swing that grows; its period is a part of the whole time.
float InElasticWith(float t, float period) {
  // The shift by a quarter period puts the sine at -1 when t is 1, so that the curve ends at 1.
  return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * pi / period);
}
float InElastic(float t) { return InElasticWith(t, 0.3f); }
float InElasticOfHalf(float t) { return InElasticWith(t, 0.45f); }

// An "out" curve is the "in" curve run backwards, an "in-out" curve has half of each.
template <SimpleEaseFunction in>
float Out(float t) {
  return 1 - in(1 - t);
}
template <SimpleEaseFunction in>
float InOut(float t) {
  // For In<2>, 0.25 gives 0.125 and 0.75 gives 0.875.
  return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

float OutBounce(float t, float, float duration) {
  // Strength is part squared, so the first arc reaches 1 exactly at 1 / part. The later arcs dip
  // to 0.75, 0.9375 and 0.984375; a time of 0.5 falls in the second and gives about 0.766.
  constexpr float strength = 7.5625f, part = 2.75f;
  t /= duration;
  if (t < 1 / part) return strength * t * t;
  if (t < 2 / part) return strength * (t - 1.5f / part) * (t - 1.5f / part) + 0.75f;
  if (t < 2.5f / part) return strength * (t - 2.25f / part) * (t - 2.25f / part) + 0.9375f;
  return strength * (t - 2.625f / part) * (t - 2.625f / part) + 0.984375f;
}
float InBounce(float t, float amplitude, float duration) {
  return 1 - OutBounce(duration - t, amplitude, duration);
}
float InOutBounce(float t, float amplitude, float duration) {
  // Doubled, each half of the duration runs through a whole bounce.
  if (t < duration / 2) return InBounce(2 * t, amplitude, duration) / 2;
  return OutBounce(2 * t - duration, amplitude, duration) / 2 + 0.5f;
}

// Both in the order of EaseType; the bounces come last.
constexpr SimpleEaseFunction m_simpleEaseFunctions[] = {
    In<1>,
    In<2>,
    Out<In<2>>,
    InOut<In<2>>,
    In<3>,
    Out<In<3>>,
    InOut<In<3>>,
    In<4>,
    Out<In<4>>,
    InOut<In<4>>,
    In<5>,
    Out<In<5>>,
    InOut<In<5>>,
    InSine,
    Out<InSine>,
    InOutSine,
    InExpo,
    Out<InExpo>,
    InOut<InExpo>,
    InCirc,
    Out<InCirc>,
    InOut<InCirc>,
    InElastic,
    Out<InElastic>,
    InOut<InElasticOfHalf>,
    InBack,
    Out<InBack>,
    InOut<InBackOfHalf>,
};
constexpr AmplitudeEaseFunction m_amplitudeEaseFunctions[] = {InBounce, OutBounce, InOutBounce};

// Makes InBounce the first index past the simple curves, so that type - simple starts at 0 in the
// second table. The order within the tables isn't checked.
static_assert(std::size(m_simpleEaseFunctions) == static_cast<size_t>(EaseType::InBounce));

}  // namespace

float Easing::Ease(EaseType easeType, float from, float to, float value, bool clamp,
    float amplitude, float amplitudeDuration) {
  if (clamp) value = std::clamp(value, 0.0f, 1.0f);
  // Some curves only come close to their ends, as the elastic ones do at 0, so these are returned
  // without computing.
  if (value == 0) return from;
  if (value == 1) return to;

  const auto type = static_cast<size_t>(easeType);
  const size_t simple = std::size(m_simpleEaseFunctions);
  // The number is used as an index unchecked, so easeType must be one of the named values.
  const float part =
      type < simple ? m_simpleEaseFunctions[type](value)
                    : m_amplitudeEaseFunctions[type - simple](value, amplitude, amplitudeDuration);
  // A part outside 0 to 1 passes the ends: from 10 to 20, -0.088 gives 9.12.
  return from + (to - from) * part;
}

Vec2 Easing::EaseVector2(EaseType easeType, Vec2 from, Vec2 to, float value, bool clamp,
    float amplitude, float amplitudeDuration) {
  const auto ease = [&](float a, float b) {
    return Ease(easeType, a, b, value, clamp, amplitude, amplitudeDuration);
  };
  return {ease(from.x, to.x), ease(from.y, to.y)};
}

Vec3 Easing::EaseVector3(EaseType easeType, Vec3 from, Vec3 to, float value, bool clamp,
    float amplitude, float amplitudeDuration) {
  const auto ease = [&](float a, float b) {
    return Ease(easeType, a, b, value, clamp, amplitude, amplitudeDuration);
  };
  return {ease(from.x, to.x), ease(from.y, to.y), ease(from.z, to.z)};
}

Color Easing::EaseColor(EaseType easeType, Color from, Color to, float value, bool clamp,
    float amplitude, float amplitudeDuration) {
  const auto ease = [&](float a, float b) {
    return Ease(easeType, a, b, value, clamp, amplitude, amplitudeDuration);
  };
  // Alpha is eased like the rest. Curves that overshoot can take a part beyond both colours, as
  // the result isn't clamped.
  return {ease(from.r, to.r), ease(from.g, to.g), ease(from.b, to.b), ease(from.a, to.a)};
}
