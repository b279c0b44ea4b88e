#pragma once

#include <string>

#include "engine/Content.h"

// What a streak, a booster, a level or an offer gives. Each kind knows how to hand itself over.
class Reward : public Asset {
  COMPONENT(Reward, Asset)

 public:
  virtual void ClaimReward(int amount, bool isRevertable) = 0;

  std::string id;
};
