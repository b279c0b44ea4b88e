/*
 * Puts a weed on a ranked card as it turns up, and ignores taps while the weed is growing.
 */
#include "game/BoardCardItemWeed.h"

#include "game/CardToPile.h"
#include "mechanics/CardMechanicsController.h"

DESCRIBE(BoardCardItemWeed)

void BoardCardItemWeed::Play(BoardCard& card, bool addMove) {
  CardMechanicsController& mechanics = *card.cardMechanicsController;
  if (mechanics.IsWeedGrowing()) return;
  BoardCardItemNormal::Play(card, addMove);
  // The tap may only have shaken the card or cut a vine; then the weed stays.
  if (card.currentState == CardState::Pile) mechanics.RemoveWeed();
}

void BoardCardItemWeed::Reveal(BoardCard& card) {
  BoardCardItemNormal::Reveal(card);
  card.cardMechanicsController->ShowWeed();
}
