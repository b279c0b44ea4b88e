/*
 * Turns an object to and fro for a while and then brings it back. ShakeCO picks random targets,
 * TurnTowards takes a limited step each frame, and the damping lowers the speed meanwhile. The
 * callback runs once the rotation it started from is reached again.
 */
#include "presentation/ShakeEffect.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Random.h"
#include "engine/Tween.h"

DESCRIBE_RECORD(ShakeEffect::Settings, minAngle, maxAngle, time, speed, damping, axis)
DESCRIBE(ShakeEffect, visualisation, wind, pile)

namespace {

// However much it was slowed down, it comes back to rest.
constexpr float slowestReturn = 20;  // degrees a second

// Turns that far towards the target at the most. True when it is there.
bool TurnTowards(Quat& rotation, const Quat& target, float degrees) {
  // A quaternion and its negative are the same rotation, hence the abs. Rounding can lift the dot
  // product above 1, where acos gives no number.
  const float left =
      2 * glm::degrees(std::acos(std::min(std::abs(glm::dot(rotation, target)), 1.0f)));
  // With 6 degrees left and a step of 1.5, it goes a quarter of the way. A distance of 0 counts as
  // reached and isn't divided by.
  rotation = left <= degrees ? target : glm::slerp(rotation, target, degrees / left);
  return left <= degrees;
}

}  // namespace

void ShakeEffect::OnResetCard() { visualisation->SetAngles(Vec3(0)); }

Routine ShakeEffect::ShakeCO(Settings settings, Action callback) {
  if (App::Current().instant) co_return;
  const auto randomRotation = [&settings] {
    Random& random = App::State<Random>();
    const auto angle = [&] { return random.Between(settings.minAngle, settings.maxAngle); };
    return FromEuler(settings.axis * Vec3(angle(), angle(), angle()));
  };

  const Quat rest = visualisation->rotation;
  Quat target = randomRotation();
  float speed = settings.speed;
  for (float elapsed = 0; elapsed < settings.time; elapsed += App::Current().frameTime) {
    speed = std::max(speed - settings.damping * App::Current().frameTime, 0.0f);
    if (TurnTowards(visualisation->rotation, target, speed * App::Current().frameTime)) {
      target = randomRotation();
    }
    co_await NextFrame();
  }
  // The default settings lose about 36 of their 60 in 0.6 seconds and leave 24. Stronger damping
  // could leave 0, and the loop below would never end.
  speed = std::max(speed, slowestReturn);
  while (!TurnTowards(visualisation->rotation, rest, speed * App::Current().frameTime)) {
    co_await NextFrame();
  }
  callback();
  TurnTo(visualisation, Vec3(0), Space::Local, {.seconds = 0.1f});
}
