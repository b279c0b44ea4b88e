#pragma once

#include "model/ModelModule.h"
#include "rules/Tiers.h"

// What earns coins besides winning: watering, coin cards, and cards that are left in the talon.
class CurrencyModule : public ModelModule {
 public:
  int GetWateringAmountAtTier(int progress) const {
    return rules::GetAmountAtTier(*settings, rules::wateringReward, progress);
  }
  int GetScCardValueAtTier(int progress) const {
    return rules::GetAmountAtTier(*settings, rules::coinCardValue, progress);
  }

  // For the index-th card left in the talon of a won level. The kind "card.wild" reads
  // "talon.wild.3" for the third one.
  int GetTalonCardReward(int index, std::string_view cardKindId) const;

  int GetWateringCurrencyReward(int tier) const {
    return rules::AmountOfTier(*settings, rules::wateringReward, tier);
  }
  int GetWateringTierUnlockLevel(int tier) const {
    return rules::UnlockLevel(*settings, rules::wateringReward, tier);
  }
  int GetScCardValue(int tier) const {
    return rules::AmountOfTier(*settings, rules::coinCardValue, tier);
  }

  std::string GetEpisodeRewardType(std::string_view episodeId, int index) const;
  int GetEpisodeRewardAmount(std::string_view episodeId, int index) const;
};
