/*
 * Starts the assigned steps of a set on one object and hands the caller's callback out just once.
 * Run goes through the steps in a fixed order, and the first one that starts takes the callback,
 * while the others run along without one. OnLoad and Validate look at the same five slots: one
 * names the steps, the other rejects a set that lacks a required step or holds one of a wrong
 * kind.
 */
#include "presentation/TweeningConfigsSet.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/Log.h"

DESCRIBE(TweeningConfigsSet, isUI, moveConfig, validateMoveConfig, rotateAroundConfig,
    validateRotateConfig, fadeConfig, validateFadeConfig, colorConfig, validateColorConfig,
    scaleConfig, validatescaleConfig)
DESCRIBE_RECORD(
    CardSpawnConfigWrapper, set, overrideStartRotation, startRotation, startPositionOffset)

void TweeningConfigsSet::Run(SceneObject& obj, std::optional<Vec3> moveDestination,
    std::optional<Vec3> rotationDestination, Action callback) {
  bool started = false;
  // Gives out the callback at the first call and an empty Action after that. The order of the
  // lines below thus decides whose end counts: with just a colour and a fade step, it is the
  // colour's.
  const auto handOver = [&] { return std::exchange(started, true) ? Action() : callback; };
  const Ref<SceneObject> object = obj;  // while the bot plays, the callback may destroy it
  // Without a destination the move step is skipped, and the callback passes on to the next step
  // there is.
  if (moveConfig && moveDestination) moveConfig->Move(obj, *moveDestination, handOver(), isUI);
  if (object && rotateAroundConfig)
    rotateAroundConfig->Rotate(obj, rotationDestination, handOver(), isUI);
  if (object && colorConfig) colorConfig->ChangeColor(obj, handOver(), isUI);
  if (object && fadeConfig) fadeConfig->Fade(obj, handOver(), isUI);
  if (object && scaleConfig) scaleConfig->Scale(obj, handOver(), isUI);
  if (started) return;

  if (callback) LogWarning(name + " has no step for " + obj.Name() + " and ends at once");
  callback();
}

// Its steps go by its name: the log tells it when one of them has locked what is tapped.
void TweeningConfigsSet::OnLoad() {
  for (TweenConfig* step : std::initializer_list<TweenConfig*>{moveConfig.get(),
           rotateAroundConfig.get(), fadeConfig.get(), colorConfig.get(), scaleConfig.get()}) {
    if (step) step->name = name;
  }
}

void TweeningConfigsSet::Validate() const {
  const struct {
    const TweenConfig* step;
    bool isNeeded;
    const char* missing;
    std::initializer_list<const Type*> kinds;
  } slots[] = {
      {moveConfig.get(), validateMoveConfig, "move config is not assigned",
          {&MoveConfig::type, &LineMoveConfig::type, &SplineMoveConfig::type}},
      {rotateAroundConfig.get(), validateRotateConfig, "rotate config is not assigned",
          {&RotateConfig::type, &RotateToConfig::type}},
      {fadeConfig.get(), validateFadeConfig, "fade config is not assigned", {&FadeConfig::type}},
      {colorConfig.get(), validateColorConfig, "color config is not assigned",
          {&ColorConfig::type}},
      {scaleConfig.get(), validatescaleConfig, "scale config is not assigned",
          {&ScaleConfig::type}},
  };
  for (const auto& [step, isNeeded, missing, kinds] : slots) {
    if (!step && isNeeded) throw std::runtime_error(missing);
    // Dereferences step, so it may run only behind the null check in the condition below.
    const auto fits = [step = step](const Type* kind) { return step->GetType().Is(*kind); };
    if (step && std::ranges::none_of(kinds, fits)) {
      throw std::runtime_error(
          "a " + std::string(step->GetType().name) + " stands in the wrong place");
    }
  }
}
