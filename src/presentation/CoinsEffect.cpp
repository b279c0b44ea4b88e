#include "presentation/CoinsEffect.h"

#include <stdexcept>

#include "engine/Animator.h"
#include "presentation/ParticleNavigator.h"
#include "framework/PositionVariables.h"

DESCRIBE(CoinsEffect, middlePos, endPos)

void CoinsEffect::Validate() const {
  if (!endPos) throw std::runtime_error("The coins don't know where to fly");
  Get<Animator>().NeedsTriggers({"Burst"});
}

void CoinsEffect::Init() {
  for (const Ref<ParticleNavigator>& navigator : Owner().FindAllBelow<ParticleNavigator>(true)) {
    navigator->destination = endPos->value;
    navigator->middle2 = middlePos ? middlePos->value : Vec3(0);
  }
}
