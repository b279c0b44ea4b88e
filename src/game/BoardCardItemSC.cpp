/*
 * Sets a coin card's worth by the level's progress, ignoring the amount passed to Init, and pays
 * it out through CollectedCard once the card is face up.
 */
#include "game/BoardCardItemSC.h"

#include "framework/PositionVariables.h"
#include "game/CardToPile.h"
#include "game/CollectedCard.h"
#include "game/MinigameManager.h"
#include "mechanics/Reward.h"
#include "model/CurrencyModule.h"
#include "model/ModelManager.h"

DESCRIBE(BoardCardItemSC, reward, cardPosition)

void BoardCardItemSC::Init(MonoCard& card, int) {
  const int progress = TheLevel().GetLevelProgress();
  card.amount = ModelManager::GetModule<CurrencyModule>()->GetScCardValueAtTier(progress);
  card.SetScValue(card.amount);
}

void BoardCardItemSC::Play(BoardCard& card, bool) { CardToPile::AddToHistory(card); }

void BoardCardItemSC::Reveal(BoardCard& card) {
  BoardCardItem::Reveal(card);
  // Stored before GiveCoins takes the card off the board, while it still lies in its place.
  cardPosition->value = card.Owner().WorldPosition();
  card.Get<CollectedCard>().GiveCoins(*reward);
}
