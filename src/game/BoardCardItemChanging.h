#pragma once

#include "game/BoardCardItemNormal.h"
#include "game/GameState.h"

enum class ChangingCardsChangeType;

// A card with a rank that changes whenever another card is taken: to any other card, or one rank up
// or down, as the card's normalCardVariation says. A frame on its face shows which.
class BoardCardItemChanging : public BoardCardItemNormal {
  COMPONENT(BoardCardItemChanging, BoardCardItemNormal)

 public:
  void Play(BoardCard& card, bool addMove) override;
  void Reveal(BoardCard& card) override;
  void OnCardHidden(BoardCard& card) override;
  void OnTalonCardTaken(BoardCard& card) override { ChangeCardValue(card); }
  void OnBoardCardTaken(BoardCard& card) override { ChangeCardValue(card); }

 private:
  static void ChangeCardValue(BoardCard& card);
};
