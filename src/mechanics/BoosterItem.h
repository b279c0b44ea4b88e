#pragma once

#include <string>

#include "engine/Content.h"
#include "engine/Picture.h"

class Reward;

// A booster as content defines it.
class BoosterItem : public Asset {
  COMPONENT(BoosterItem, Asset)

 public:
  std::string id;  // "UNDO", "WILD_CARD", "ADDITIONAL_CARDS", "SCISSORS", "SHOVEL"
  Ref<Picture> sprite;
  Ref<Reward> reward;
  int countToChangeDifficulty = 0;  // what a use adds to the difficulty's count
};
