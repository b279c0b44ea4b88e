/*
 * Takes a wild card to the pile in the same steps as a ranked one, but without a vine to cut or a
 * shake when it doesn't fit.
 */
#include "game/BoardCardItemWild.h"

#include "game/CardToPile.h"
#include "game/MinigameManager.h"
#include "game/Pile.h"
#include "levels/deal/LevelScenarioController.h"

DESCRIBE(BoardCardItemWild)

void BoardCardItemWild::Play(BoardCard& card, bool addMove) {
  MinigameManager& game = TheLevel();
  if (card.currentState == CardState::OnBoardRevealed && CardToPile::Fits(card)) {
    if (addMove) CardToPile::RecordMove(card);
    game.OnBoardCardTaken(card);
    CardToPile::MoveToPile(card);
    CardToPile::AddToHistory(card);
  }
  BoardCardItem::Play(card, false);
}

float BoardCardItemWild::GetBoardValueForDynamicSystem(BoardCard&) {
  LevelScenarioController& deal = TheLevel().levelScenarioController();
  // Negated, so a higher ratio for this kind's id gives a lower board value.
  return static_cast<float>(-deal.adhocConfig.GetTalonCardToBoardRatio(id));
}
