#include "game/CardToPile.h"

#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "game/MinigameMove.h"
#include "game/MinigameSequencer.h"
#include "game/Pile.h"
#include "mechanics/CardMechanicsController.h"

static MinigameManager& Game() { return *Manager::Get<MinigameManager>(); }

bool CardToPile::Fits(BoardCard& card) {
  return Game().pile()->CanAddToPile(card) || !Game().checkCardOnPile;
}

void CardToPile::RecordMove(BoardCard& card) {
  Game().AddMove(std::make_unique<BoardToPileMove>(
      card, card.PlaceOnBoard(), card.cardMechanicsController->isWeeded));
}

void CardToPile::MoveToPile(BoardCard& card) {
  Game().HandleAddingToPile(card);
  card.RevealUnderCards();
  Game().MoveCardToPile(card);
  Game().CountStreak(card);
}

void CardToPile::AddToHistory(const BoardCard& card) {
  Game().sequencer->AddMoveToHistory(std::to_string(card.GetElementId()));
}
