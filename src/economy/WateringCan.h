#pragma once

#include "engine/Component.h"
#include "mechanics/Reward.h"

class Animator;
class Template;

// Waters the garden, and coins come out of it. It goes by itself.
class WateringCan : public Component {
  COMPONENT(WateringCan, Component)

 public:
  void Init(int amount, int currency);  // what it brings, and the balance that makes
  void FinishWateringCan();  // the player has left the garden: he has the coins all the same

 private:
  void OnDestroy() override;
  void AddCurrency();

  float coinsRewardDelay = 1.3f, coinsDestroyDelay = 3, fadeTime = 1;  // seconds
  Ref<Template> coinsEffectTemplate;
  int amount = 0;
  Present coins;  // until he has them
};
