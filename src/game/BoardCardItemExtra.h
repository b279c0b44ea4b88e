#pragma once

#include "game/BoardCardItem.h"

class Reward;
class TweeningConfigsSet;

// Brings extra cards for the talon when it turns face up.
class BoardCardItemExtra : public BoardCardItem {
  COMPONENT(BoardCardItemExtra, BoardCardItem)

 public:
  void Init(MonoCard& card, int amount) override;
  bool CheckMatch(BoardCard&, BoardCard& card) override { return !card.IsBlocked(); }

  float rotateConfigAngle = 720;  // degrees that it turns while it is picked up
  float pickUpDestinationPositionMultiplier = 1.5f;
  Ref<Reward> reward;           // the cards
  Ref<TweeningConfigsSet> set;  // its flight
};
