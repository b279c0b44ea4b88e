#include "mechanics/BoosterManager.h"

#include "framework/StateMachineManager.h"
#include "mechanics/BoosterItem.h"
#include "mechanics/Reward.h"
#include "screens/PlaceholderStates.h"

DESCRIBE(BoosterItem, id, sprite, reward, countToChangeDifficulty)
DESCRIBE(BoosterManager, OnGameWon)

void BoosterManager::OnMinigameStart() {
  isBoosterRunning = isRewardCardOnPile = false;
  boostersUsed = 0;
}

int BoosterManager::GetBoosterCount(const std::string& id) const {
  const auto count = playerBoosters.find(id);
  return count == playerBoosters.end() ? 0 : count->second;
}

void BoosterManager::OpenShop() { Manager::Get<StateMachineManager>()->PushState<ShopState>(); }

int BoosterManager::GetPrice(const BoosterItem&) const { return 0; }

void BoosterManager::UseNormalBoost(BoosterItem& item) {
  if (item.reward) item.reward->ClaimReward(GetPrice(item), false);
}
