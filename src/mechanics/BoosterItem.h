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

  // ---- Of those that are chosen first, and then used
  std::string title, promptText;     // keys; without a text there is no prompt
  float waitTime = 0;                // seconds until it begins by itself
  bool waitForInput = false;         // it is used on the card that is tapped next
  bool blockPickingCards = false;    // meanwhile other cards can't be taken
  bool disableCardChecking = false;  // meanwhile every card fits; with the first one it begins
  Ref<Template> boosterTemplate;     // the tool
  Ref<BoosterItem> windInstead;      // takes its place while the model makes the wind a booster
  bool isHiddenByWind = false;       // and this one is not offered then
};
