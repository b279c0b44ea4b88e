#pragma once

#include <string_view>

namespace rules {

class Settings;

// A booster's price by level progress. Its tiers begin one level earlier than those of the levels,
// so that the price is that of the level about to be played.
int GetActualPrice(const Settings& model, std::string_view boosterId, int progress);

// Each use in a level makes the next one dearer by `addPrc` percent of the base price. Rounded down
// to 50 coins, from 1001 coins on to 100.
int ReturnActualAddOn(int basePrice, int usages, int addPrc);

// What the next use costs, all rules together. `usages` were bought in this level before; more of
// them than the model counts, or fewer than none, change nothing.
int BoosterPrice(const Settings& model, std::string_view boosterId, int progress, int usages);

}  // namespace rules
