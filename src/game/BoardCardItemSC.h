#pragma once

#include "game/BoardCardItem.h"

class Reward;
class Vector3Variable;

// A card of coins, collected when it turns face up.
class BoardCardItemSC : public BoardCardItem {
  COMPONENT(BoardCardItemSC, BoardCardItem)

 public:
  void Init(MonoCard& card, int amount) override;
  void Play(BoardCard& card, bool addMove) override;  // a tap is noted, and that's all
  void Reveal(BoardCard& card) override;
  bool CheckMatch(BoardCard&, BoardCard& card) override { return !card.IsBlocked(); }
  float GetBoardValueForDynamicSystem(BoardCard&) override { return -1; }

  Ref<Reward> reward;                 // the coins
  Ref<Vector3Variable> cardPosition;  // where they start to fly
};
