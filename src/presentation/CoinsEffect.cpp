/*
 * Throw copies an effect template, bursts it from a place and gives it three seconds to live;
 * Update ends it sooner when its keeper is gone or not running. Burst hands the goal to the
 * navigators below before it fires the trigger.
 */
#include "presentation/CoinsEffect.h"

#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Content.h"
#include "framework/PositionVariables.h"
#include "presentation/ParticleNavigator.h"

DESCRIBE(CoinsEffect, middlePos, endPos)
OPTIONAL(CoinsEffect, middlePos)

void CoinsEffect::Validate() const {
  if (!endPos) throw std::runtime_error("The coins don't know where to fly");
  Get<Animator>().NeedsTriggers({"Burst"});
}

void CoinsEffect::Throw(const Template& effect, Vec3 from, Component& keeper) {
  constexpr float secondsToLand = 3;
  CoinsEffect& coins = effect.Instantiate().Get<CoinsEffect>();
  coins.keeper = keeper;
  coins.Burst(from);
  coins.Owner().DestroyAfter(secondsToLand);
}

void CoinsEffect::Burst(Vec3 from) {
  Owner().SetWorldPosition(from);
  for (const Ref<ParticleNavigator>& navigator : Owner().FindAllBelow<ParticleNavigator>(true)) {
    navigator->destination = endPos->value;
    navigator->middle2 = middlePos ? middlePos->value : Vec3(0);
  }
  Get<Animator>().Trigger("Burst");
}

void CoinsEffect::Update() {
  // An effect that was not thrown has no keeper and is left alone.
  if (keeper && !(*keeper && (*keeper)->IsRunning())) Owner().Destroy();
}
