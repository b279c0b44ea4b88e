/*
 * Shows coins bursting from a start position, runs up a counter or purse, and then makes the
 * lasting change. ClaimReward does all of it; ClaimRewardLocaly ends after the show, for amounts
 * that are booked already. The derived kinds fill in Show and Add.
 */
#include "mechanics/CurrencyReward.h"

#include <stdexcept>

#include "framework/PositionVariables.h"
#include "game/MinigameManager.h"
#include "mechanics/StreakManager.h"
#include "player/CurrencyManager.h"
#include "player/Purse.h"
#include "presentation/CoinsEffect.h"
#include "sound/AudioManager.h"

DESCRIBE(CurrencyReward, effectTemplate, startposition)
DESCRIBE(CurrencyStreakReward)
DESCRIBE(CurrencyScCardReward)

void CurrencyReward::Validate() const {
  if (!effectTemplate || !startposition) throw std::runtime_error("Its coins can't be shown");
}

void CurrencyReward::ClaimReward(int amount, bool isRevertable) {
  // Cleared ahead of the early return, so that an amount of 0 or the bot ends the running reward
  // too.
  Manager::Get<StreakManager>()->isRewardRunning = false;  // they may stand in for a wind
  if (amount <= 0 || TheLevel().botEnabled()) return;
  ClaimRewardLocaly(amount, isRevertable);
  Add(amount);
}

void CurrencyReward::ClaimRewardLocaly(int amount, bool) {
  if (amount <= 0 || TheLevel().botEnabled()) return;
  // Made at the first burst and used again for later ones, until the scene takes it away.
  if (!effectInstance) effectInstance = effectTemplate->Instantiate().Get<CoinsEffect>();
  effectInstance->Burst(startposition->value);
  Show(amount);
}

void CurrencyStreakReward::Show(int amount) {
  Manager::Get<CurrencyManager>()->AnimateCounter(amount);
}
void CurrencyStreakReward::Add(int amount) { Manager::Get<CurrencyManager>()->AddCurrency(amount); }

void CurrencyScCardReward::Show(int amount) {
  // Levels whose names don't tell of coin cards have none.
  if (const Ref<Purse> purse = TheLevel().purse()) purse->AddItems(amount);
  Manager::Get<AudioManager>()->PlaySound("game_scard_sc_receive");
}
