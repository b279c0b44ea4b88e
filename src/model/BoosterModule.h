#pragma once

#include <fmt/core.h>

#include "model/ModelModule.h"
#include "rules/BoosterPrice.h"
#include "rules/Tiers.h"

// What boosters cost, and how well extra cards match. A booster's id is "SHOVEL" or the like.
class BoosterModule : public ModelModule {
 public:
  int GetBoosterPrice(std::string_view id, int tier) const {
    return settings->GetInt(fmt::format("{}.tier.{}", id, tier));
  }
  int GetBoosterPriceTierUnlockLevel(std::string_view, int tier) const {
    return rules::UnlockLevel(*settings, rules::entryCost, tier);  // all boosters share them
  }

  // Percent of the base price that each use in a level adds, and how many uses count.
  int GetBoosterAddPrc(std::string_view id) const {
    return settings->GetInt(fmt::format("{}_PRC", id));
  }
  int GetPrice(std::string_view id, int progress, int usages) const {  // all of this together
    return rules::BoosterPrice(*settings, id, progress, usages);
  }
  int GetBoosterAddonCap() const { return settings->GetInt("BOOSTER_PRC_ADDON_CAP"); }

  int GetExtraCardsMatchProbabilityAtTier(int progress) const {
    return rules::GetAmountAtTier(*settings, rules::extraCardsMatchProbability, progress);
  }
  int GetExtraCardsMatchAmountAtTier(int progress) const {
    return rules::GetAmountAtTier(*settings, rules::extraCardsMatchAmount, progress);
  }

  int GetExtraCardsMatchProbability(int tier) const {
    return rules::AmountOfTier(*settings, rules::extraCardsMatchProbability, tier);
  }
  int GetExtraCardsMatchProbabilityUnlockTierLevel(int tier) const {
    return rules::UnlockLevel(*settings, rules::extraCardsMatchProbability, tier);
  }
  int GetExtraCardsMatchAmount(int tier) const {
    return rules::AmountOfTier(*settings, rules::extraCardsMatchAmount, tier);
  }
  int GetExtraCardsMatchAmountUnlockTierLevel(int tier) const {
    return rules::UnlockLevel(*settings, rules::extraCardsMatchAmount, tier);
  }

  // The wind takes the place of the scissors, and the shovel is hidden.
  bool IsWindAPowerUp() const { return settings->GetBool("windABEnable"); }
};
