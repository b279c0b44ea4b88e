#include "mechanics/CurrencyReward.h"

#include "economy/CurrencyManager.h"
#include "economy/Purse.h"
#include "framework/AudioManager.h"
#include "game/MinigameManager.h"

DESCRIBE(CurrencyReward)
DESCRIBE(CurrencyStreakReward)
DESCRIBE(CurrencyScCardReward)

void CurrencyReward::ClaimReward(int amount, bool isRevertable) {
  if (amount <= 0 || Manager::Get<MinigameManager>()->botEnabled()) return;
  ClaimRewardLocaly(amount, isRevertable);
  Add(amount);
}

void CurrencyReward::ClaimRewardLocaly(int amount, bool) {
  if (amount <= 0 || Manager::Get<MinigameManager>()->botEnabled()) return;
  Show(amount);
}

void CurrencyStreakReward::Show(int amount) {
  Manager::Get<CurrencyManager>()->AnimateCounter(amount);
}
void CurrencyStreakReward::Add(int amount) { Manager::Get<CurrencyManager>()->AddCurrency(amount); }

void CurrencyScCardReward::Show(int amount) {
  Manager::Get<MinigameManager>()->purse()->AddItems(amount);
  Manager::Get<AudioManager>()->PlaySound("game_scard_sc_receive");
}
