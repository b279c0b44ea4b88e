/*
 * Blends several turns into one rotation. The effects report their turn for the present moment,
 * and the controller keeps them in a map sorted by priority and folds them together from the
 * lowest up. An absolute effect pulls the result so far towards its own rotation, while a relative
 * one turns it further, both by their intensity. What an effect takes for the time depends on a
 * flag that the controller overwrites with its own when the effect is added.
 */
#include "library/behaviours/RotationEffects.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Random.h"

static constexpr Quat noRotation(1, 0, 0, 0);
static constexpr int placesOfPriority = 10;

static float PlaceOf(float priority, int number) {
  // Effects of one priority lie a tenth apart: priority 2 takes the places 2.0, 2.1 and so on to
  // 2.9. Whole priorities therefore never mix, but 2.5 would share places with 2.
  return priority + static_cast<float>(number) / placesOfPriority;
}

double RotationEffect::Now() const {
  const App& app = App::Current();
  return timeScaleIndependent ? app.realNow : app.now;
}

void ConstRotationModifier::SetEnabled(bool on) {
  enabled = on;
  intensity = on ? 1 : 0;
}
Quat ConstRotationModifier::GetCurrentRotation() const {
  return enabled ? FromEuler({0, 0, constAngle}) : noRotation;
}

Quat ShakeRotationModifier::GetCurrentRotation() const {
  const auto elapsed = static_cast<float>(Now() - startTime);
  // A duration of zero counts as finished, which also keeps the division from failing.
  const float done = shakeDuration > 0 ? std::clamp(elapsed / shakeDuration, 0.0f, 1.0f) : 1;
  if (done == 0 || done == 1) return noRotation;
  Random& chance = App::State<Random>();
  const Vec3 angles(chance.Between(0, 360), chance.Between(0, 360), chance.Between(0, 360));
  // The angles are drawn anew at each call, and the turn shrinks with time: 0.1 seconds into a
  // shake of 0.5, done is 0.2 and the result goes 0.8 of the way to the random rotation.
  return glm::slerp(noRotation, FromEuler(angles), 1 - done);
}

void RotationEffectsController::AddModifier(
    float priority, std::shared_ptr<RotationEffect> effect) {
  for (int i = 0; i < placesOfPriority; ++i) {
    if (modifiers.contains(PlaceOf(priority, i))) continue;
    // The flag has to be set before the pointer is moved into the map, for `effect` is empty
    // afterwards.
    effect->timeScaleIndependent = timeScaleIndependent;
    modifiers[PlaceOf(priority, i)] = std::move(effect);
    return;
  }
  LogWarning(
      "Cannot have more than " + std::to_string(placesOfPriority) + " modifiers per priority!");
}

void RotationEffectsController::RemoveModifier(
    float priority, const std::shared_ptr<RotationEffect>& effect) {
  for (int i = 0; i < placesOfPriority; ++i) {
    // The same sum gives the same float, so an exact search finds what AddModifier stored. Empty
    // places are passed over, since earlier removals can leave gaps.
    const auto found = modifiers.find(PlaceOf(priority, i));
    if (found == modifiers.end() || found->second != effect) continue;
    modifiers.erase(found);
    return;
  }
  LogWarning("Couldn't find given modifier with given priority!");
}

Quat RotationEffectsController::CalculateCurrentRotation() const {
  Quat result = noRotation;
  for (const auto& [place, effect] : modifiers) {
    const Quat rotation = effect->GetCurrentRotation();
    if (effect->GetOverrideMode() == RotationEffect::OverrideMode::RELATIVE) {
      result = result * glm::slerp(noRotation, rotation, effect->intensity);
    } else {
      // At intensity 1 this discards whatever the lower priorities have added up; at 0 it changes
      // nothing.
      result = glm::slerp(result, rotation, effect->intensity);
    }
  }
  return result;
}
