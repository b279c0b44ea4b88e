#pragma once

#include "game/BoardCardItem.h"

// Fits on everything but another wild card, and everything fits on it.
class BoardCardItemWild : public BoardCardItem {
  COMPONENT(BoardCardItemWild, BoardCardItem)

 public:
  void Play(BoardCard& card, bool addMove) override;
  bool CheckMatch(BoardCard&, BoardCard& card) override { return !card.IsBlocked(); }
  float GetBoardValueForDynamicSystem(BoardCard& card) override;
};
