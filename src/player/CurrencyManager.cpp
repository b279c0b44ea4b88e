#include "player/CurrencyManager.h"

#include <algorithm>

#include "engine/Log.h"
#include "player/PlayerDataManager.h"
#include "player/StarsPanel.h"
#include "screens/StateMachineManager.h"

DESCRIBE(CurrencyManager)

static std::vector<Ref<ICurrencyDisplayer>> OpenDisplayers() {
  return Manager::Get<StateMachineManager>()->GetStateInstances<ICurrencyDisplayer>(true);
}

void CurrencyManager::ChangeBalance(int coins) {
  Log("[CURRENCY] Previous value was:" + std::to_string(coinsAmount) + ". Now is " +
      std::to_string(coins));
  coinsAmount = coins;
}

void CurrencyManager::SetCurrency(int coins) {
  ChangeBalance(coins);
  for (const auto& displayer : OpenDisplayers()) displayer->SetDisplayer(coins);
}

void CurrencyManager::AddCurrency(int change) {
  ChangeBalance(std::max(0, coinsAmount + change));
  Manager::Get<PlayerDataManager>()->SaveCurrency(change);
}

void CurrencyManager::AnimateCounter(int change, bool showValue) {
  for (const auto& displayer : OpenDisplayers()) {
    displayer->AnimateDisplayer(change, std::exchange(showValue, false));
  }
}

void CurrencyManager::ShowStars() {
  if (starsPanel) starsPanel->UpdatePanel(starsAmount);
}
