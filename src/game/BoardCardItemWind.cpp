/*
 * Claims the wind when its card turns up, and then sends the card away if it lay on the board.
 */
#include "game/BoardCardItemWind.h"

#include "game/CardToPile.h"
#include "game/CollectedCard.h"
#include "game/MinigameManager.h"
#include "mechanics/Reward.h"

DESCRIBE(BoardCardItemWind, reward)

void BoardCardItemWind::Play(BoardCard& card, bool addMove) {
  if (card.IsOnBoard()) CardToPile::AddToHistory(card);
  BoardCardItem::Play(card, addMove);
}

void BoardCardItemWind::Reveal(BoardCard& card) {
  BoardCardItem::Reveal(card);
  // Kept from before the claim, so nothing that the wind does to the card can change the answer.
  const bool liesOnBoard = card.IsOnBoard();
  TheLevel().SetState(GameState::Booster);
  reward->ClaimReward(1, true);
  if (liesOnBoard) card.Get<CollectedCard>().GoAway();
}
