#pragma once

#include <fmt/core.h>

#include "model/ModelModule.h"
#include "rules/Tiers.h"

// The order of the levels, and what a level costs and pays. Prices and rewards come in tiers that
// begin at a level progress.
class LevelsModule : public ModelModule {
 public:
  // The order counts from 1, so the next level is the one at progress + 1. Empty behind the last.
  std::string GetLevelNameAt(int index) const {
    return settings->GetString(fmt::format("level.order.number.{}", index));
  }

  int GetEntryCostAmountAtTier(int progress) const {
    return rules::GetAmountAtTier(*settings, rules::entryCost, progress);
  }
  int GetRewardBaseAmountAtTier(int progress) const {
    return rules::GetAmountAtTier(*settings, rules::levelReward, progress);
  }

  int GetEntryCostAmount(int tier) const {
    return rules::AmountOfTier(*settings, rules::entryCost, tier);
  }
  int GetEntryCostTierUnlockLevel(int tier) const {
    return rules::UnlockLevel(*settings, rules::entryCost, tier);
  }
  int GetRewardBaseAmount(int tier) const {
    return rules::AmountOfTier(*settings, rules::levelReward, tier);
  }
  int GetRewardBaseTierUnlockLevel(int tier) const {
    return rules::UnlockLevel(*settings, rules::levelReward, tier);
  }

  bool IsSagaAvailable() const { return IsOne("saga.enabled"); }  // the map of all levels
};
