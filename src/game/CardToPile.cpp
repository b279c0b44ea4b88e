/*
 * Holds the steps by which a card goes from the board to the pile. Callers ask Fits first, then
 * call RecordMove if the move is to be kept, MoveToPile and AddToHistory.
 */
#include "game/CardToPile.h"

#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "game/MinigameMove.h"
#include "game/MinigameSequencer.h"
#include "game/Pile.h"
#include "mechanics/CardMechanicsController.h"

bool CardToPile::Fits(BoardCard& card) {
  return TheLevel().pile()->CanAddToPile(card) || !TheLevel().checkCardOnPile;
}

void CardToPile::RecordMove(BoardCard& card) {
  // For a card still flying home, PlaceOnBoard gives the place it is heading for, not its point in
  // the air.
  TheLevel().AddMove(std::make_unique<BoardToPileMove>(
      card, card.PlaceOnBoard(), card.cardMechanicsController->isWeeded));
}

void CardToPile::MoveToPile(BoardCard& card) {
  TheLevel().HandleAddingToPile(card);
  card.RevealUnderCards();
  TheLevel().MoveCardToPile(card);
  TheLevel().CountStreak(card);
}

void CardToPile::AddToHistory(const BoardCard& card) {
  TheLevel().sequencer->AddMoveToHistory(std::to_string(card.GetElementId()));
}
