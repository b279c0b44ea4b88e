#pragma once

#include "game/BoardCardItem.h"

class Reward;

// Starts a wind when it turns face up.
class BoardCardItemWind : public BoardCardItem {
  COMPONENT(BoardCardItemWind, BoardCardItem)

 public:
  bool CheckMatch(BoardCard&, BoardCard& card) override { return !card.IsBlocked(); }

  Ref<Reward> reward;  // the wind
};
