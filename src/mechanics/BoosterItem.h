#pragma once

#include <string>

#include "engine/Content.h"
#include "engine/Picture.h"

class Reward;

// A booster as content defines it. What it does is its reward.
class BoosterItem : public Asset {
  COMPONENT(BoosterItem, Asset)

 public:
  void Validate() const override;

  std::string id;         // "ADDITIONAL_CARDS", "SCISSORS", "SHOVEL", "UNDO" or "WILD_CARD"
  int boosterAmount = 1;  // that the reward gives, for instance cards
  bool restricedAvaliability = false;  // its reward decides whether it can be used, and charges it
  int countToChangeDifficulty = 0;     // what a use adds to the difficulty's count
  Ref<Reward> reward;
};
