#pragma once

#include "game/BoardCardItem.h"

class Reward;
class TweeningConfigsSet;

// Brings extra cards for the talon when it turns face up.
class BoardCardItemExtra : public BoardCardItem {
  COMPONENT(BoardCardItemExtra, BoardCardItem)

 public:
  void Init(MonoCard& card, int amount) override;
  void Play(BoardCard& card, bool addMove) override;  // a tap is noted, and that's all
  void Reveal(BoardCard& card) override;
  bool CheckMatch(BoardCard&, BoardCard& card) override { return !card.IsBlocked(); }
  float GetBoardValueForDynamicSystem(BoardCard& card) override;

  Ref<Reward> reward;           // the cards
  Ref<TweeningConfigsSet> set;  // it is picked up, and held out to the player
  Vec3 heldAt{0, 0, -1.5f};
};
