/*
 * Picks the amount of the tier that a level progress has reached, by walking the unlock levels
 * upwards. The model's version only wraps its two key lookups in functions, so both versions share
 * one walk.
 */
#include "rules/Tiers.h"

#include "rules/Settings.h"

namespace rules {

int UnlockLevel(const Settings& model, const TierKeys& keys, int tier) {
  return model.GetInt(keys.unlockLevel + std::to_string(tier));
}

int AmountOfTier(const Settings& model, const TierKeys& keys, int tier) {
  return model.GetInt(keys.amount + std::to_string(tier));
}

int GetAmountAtTier(const Settings& model, const TierKeys& keys, int progress) {
  return GetAmountAtTier(
      progress, [&](int tier) { return UnlockLevel(model, keys, tier); },
      [&](int tier) { return AmountOfTier(model, keys, tier); });
}

int GetAmountAtTier(int progress, const std::function<int(int tier)>& levelAtTier,
    const std::function<int(int tier)>& amountAtTier) {
  for (int tier = 0; tier < tierLimit; ++tier) {
    const int level = levelAtTier(tier);
    // Tier 1 is the first real one: tier 0 usually stands nowhere and so begins at level 0.
    if (level > progress) return amountAtTier(tier == 1 ? 1 : tier - 1);
    // A level missing from the model reads as 0. With levels 0, 5, 10 and no tier 3, progress 12
    // stops at tier 2, as 0 is below 10.
    if (levelAtTier(tier + 1) < level) return amountAtTier(tier);
  }
  for (int tier = tierLimit; tier > 0; --tier) {
    if (const int amount = amountAtTier(tier)) return amount;
  }
  return amountAtTier(0);
}

}  // namespace rules
