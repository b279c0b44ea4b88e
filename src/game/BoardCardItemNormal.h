#pragma once

#include "game/BoardCardItem.h"

// A card with a rank: one above or below it fits, suits don't matter.
class BoardCardItemNormal : public BoardCardItem {
  COMPONENT(BoardCardItemNormal, BoardCardItem)

 public:
  void Play(BoardCard& card, bool addMove) override;
  void Reveal(BoardCard& card) override;
  bool CheckMatch(BoardCard& topCard, BoardCard& card) override;

  static CardValue GetNextCardValue(CardValue value);  // one rank up: Two, Three … King, Ace, Two
  static CardValue GetPreviousCardValue(CardValue value);  // one rank down

  // By the level's seeded chance.
  static CardValue GetRandomCardValue(CardValue valueToOmit);
  static CardColor GetRandomCardColor(CardColor colorToOmit);
};
