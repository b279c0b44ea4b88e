/*
 * Works out what the next use of a booster costs: the price of the tier reached by progress, plus
 * a surcharge for the uses already bought, rounded down.
 */
#include "rules/BoosterPrice.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <string>

#include "rules/Settings.h"
#include "rules/Tiers.h"

namespace rules {

int GetActualPrice(const Settings& model, std::string_view boosterId, int progress) {
  const std::string amount = std::string(boosterId) + ".tier.";
  const TierKeys keys = {entryCost.unlockLevel, amount.c_str()};

  int tier = 0;
  while (UnlockLevel(model, keys, tier + 1) <= progress + 1) {
    // Nothing closes the list of tiers, so none of its levels can be trusted.
    if (++tier == tierLimit) return AmountOfTier(model, keys, 1);
  }
  // Before the first tier is reached, `tier` is still 0 and the price of tier 1 holds.
  return AmountOfTier(model, keys, std::max(tier, 1));
}

int ReturnActualAddOn(int basePrice, int usages, int addPrc) {
  // In hundredths of a coin and 64 bits wide, so that nothing is rounded or overflows early. A
  // base of 900 with one use at 10 percent gives 99000, so 990 coins, rounded down to 950; a base
  // of 1000 at 15 percent gives 1150, rounded down to 1100.
  const int64_t total = basePrice * (100 + int64_t{usages} * addPrc);
  const int64_t step = total < 100100 ? 50 : 100;
  const int64_t price = total / 100 / step * step;
  return static_cast<int>(std::clamp<int64_t>(price, 0, std::numeric_limits<int>::max()));
}

int BoosterPrice(const Settings& model, std::string_view boosterId, int progress, int usages) {
  const int cap = std::max(model.GetInt("BOOSTER_PRC_ADDON_CAP"), 0);
  return ReturnActualAddOn(GetActualPrice(model, boosterId, progress), std::clamp(usages, 0, cap),
      model.GetInt(std::string(boosterId) + "_PRC"));
}

}  // namespace rules
