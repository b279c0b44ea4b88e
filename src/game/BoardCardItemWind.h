#pragma once

#include "game/BoardCardItem.h"

class Reward;

// Starts a wind when it turns face up. From the talon it goes to the pile, and everything fits on
// it; from the board it goes with its wind.
class BoardCardItemWind : public BoardCardItem {
  COMPONENT(BoardCardItemWind, BoardCardItem)

 public:
  void Play(BoardCard& card, bool addMove) override;
  void Reveal(BoardCard& card) override;
  bool CheckMatch(BoardCard&, BoardCard& card) override { return !card.IsBlocked(); }

  Ref<Reward> reward;  // the wind
};
