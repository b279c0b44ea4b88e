/*
 * Changes the player's coins and tells the open screens that display them. AddCurrency stores a
 * new total and shows it, while AnimateCounter only plays a change and stores nothing.
 */
#include "economy/CurrencyManager.h"

#include <algorithm>

#include "framework/StateMachineManager.h"

DESCRIBE(CurrencyManager)

void CurrencyManager::Init() {}

static std::vector<Ref<ICurrencyDisplayer>> OpenDisplayers() {
  return Manager::Get<StateMachineManager>()->GetStateInstances<ICurrencyDisplayer>(true);
}

void CurrencyManager::AddCurrency(int coins) {
  // With 30 coins, adding -50 leaves 0.
  coinsAmount = std::max(0, coinsAmount + coins);
  for (const auto& displayer : OpenDisplayers()) displayer->SetDisplayer(coinsAmount);
}

void CurrencyManager::AnimateCounter(int coins) {
  for (const auto& displayer : OpenDisplayers()) displayer->AnimateDisplayer(coins, true);
}
