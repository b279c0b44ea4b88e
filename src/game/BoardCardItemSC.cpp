#include "game/BoardCardItemSC.h"

#include "game/MinigameManager.h"
#include "mechanics/Reward.h"
#include "model/CurrencyModule.h"
#include "model/ModelManager.h"
#include "framework/PositionVariables.h"

DESCRIBE(BoardCardItemSC, reward, cardPosition)

void BoardCardItemSC::Init(MonoCard& card, int) {
  const int progress = TheLevel().GetLevelProgress();
  card.amount = ModelManager::GetModule<CurrencyModule>()->GetScCardValueAtTier(progress);
  card.SetScValue(card.amount);
}
