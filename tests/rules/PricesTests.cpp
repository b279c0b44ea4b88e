/*
 * Works out prices from small models built in place, first for the entry to a level and then for
 * boosters. A price comes from the tier that the player's progress has reached; for boosters a
 * surcharge for earlier uses is added and rounded. The odd cases fix what happens when tiers are
 * missing, out of order or out of reach.
 */
#include <doctest/doctest.h>

#include <limits>

#include "rules/BoosterPrice.h"
#include "rules/Settings.h"
#include "rules/Tiers.h"

namespace {

// Tiers 1, 2, … that begin at these levels.
rules::Settings Model(const std::vector<int>& unlockLevels, const std::vector<int>& prices,
    const std::string& priceKey = rules::entryCost.amount) {
  rules::Settings model;
  // The keys count from 1 while the lists count from 0. The two lists may differ in length, which
  // gives tiers without a price or prices without a level.
  for (size_t i = 0; i < unlockLevels.size(); ++i) {
    model.SetInt(rules::entryCost.unlockLevel + std::to_string(i + 1), unlockLevels[i]);
  }
  for (size_t i = 0; i < prices.size(); ++i) {
    model.SetInt(priceKey + std::to_string(i + 1), prices[i]);
  }
  return model;
}

int EntryCost(const rules::Settings& model, int progress) {
  return rules::GetAmountAtTier(model, rules::entryCost, progress);
}

}  // namespace

TEST_CASE("a price holds from the level at which its tier begins") {
  const rules::Settings model = Model({0, 20, 50}, {10, 20, 30});

  CHECK(EntryCost(model, 0) == 10);
  CHECK(EntryCost(model, 19) == 10);
  CHECK(EntryCost(model, 20) == 20);
  CHECK(EntryCost(model, 49) == 20);
  CHECK(EntryCost(model, 50) == 30);
  CHECK(EntryCost(model, std::numeric_limits<int>::max()) == 30);
}

TEST_CASE("odd lists of tiers have an answer, too") {
  // With levels 10 and 5 the second tier begins below the first, so the list ends after tier 1 and
  // progress 50 still pays 7.
  const struct {
    const char* what;
    std::vector<int> unlockLevels, prices;
    int progress, price;
  } cases[] = {
      {"the tiers end where a level falls", {10, 5}, {7, 8}, 50, 7},
      {"before the first tier its price holds", {10, 20}, {7, 8}, 3, 7},
      {"no tier at all", {}, {}, 5, 0},
      {"only the first tier", {0}, {7}, 5, 7},
      {"prices, but no levels", {}, {7, 8}, 5, 8},
  };
  for (const auto& expected : cases) {
    CAPTURE(expected.what);
    CHECK(EntryCost(Model(expected.unlockLevels, expected.prices), expected.progress) ==
          expected.price);
  }

  rules::Settings late;  // even tier 0 is out of reach
  late.SetInt("level.progress.to.tier.0", 5);
  late.SetInt("level.price.tier.0", 7);
  // Here tier 0 is given and begins at 5, so progress 3 has no tier and costs 0, unlike the list
  // above that starts with tier 1.
  CHECK(EntryCost(late, 3) == 0);
}

TEST_CASE("a booster's price is that of the level to be played") {
  // The level of 1000000 is there to end tier 2, since a tier counts for boosters only if another
  // one follows.
  const rules::Settings model = Model({0, 20, 1000000}, {100, 200, 300}, "UNDO.tier.");
  CHECK(rules::GetActualPrice(model, "UNDO", 18) == 100);
  // Progress 19 means that level 20 is played next, and tier 2 begins there.
  CHECK(rules::GetActualPrice(model, "UNDO", 19) == 200);
  CHECK(rules::GetActualPrice(model, "SHOVEL", 19) == 0);

  const rules::Settings open = Model({0, 20}, {100, 200}, "UNDO.tier.");
  CHECK(rules::GetActualPrice(open, "UNDO", 30) == 100);  // nothing ends its tiers
}

TEST_CASE("each use makes a booster dearer, in round steps") {
  // Two uses at 20 percent each add 40 percent of 500, without compounding.
  CHECK(rules::ReturnActualAddOn(500, 2, 20) == 700);
  CHECK(rules::ReturnActualAddOn(900, 1, 15) == 1000);  // of 1035: above 1000 in steps of 100
  // Rounding goes down, so a small surcharge can vanish entirely.
  CHECK(rules::ReturnActualAddOn(450, 1, 10) == 450);   // of 495
  // The sum would be 12,000,000,000 and stops at the largest int instead of overflowing.
  CHECK(rules::ReturnActualAddOn(2000000000, 5, 100) == std::numeric_limits<int>::max());
}

TEST_CASE("nobody can talk a booster's price down, or up, by the number of uses") {
  rules::Settings model = Model({0, 1000000}, {500}, "UNDO.tier.");
  model.SetInt("UNDO_PRC", 20);
  CHECK(rules::BoosterPrice(model, "UNDO", 5, 3) == 500);  // without a cap uses don't count

  model.SetInt("BOOSTER_PRC_ADDON_CAP", 2);
  CHECK(rules::BoosterPrice(model, "UNDO", 5, 1) == 600);
  // Nine uses count as the cap of two, which adds 200, and a negative number counts as none.
  CHECK(rules::BoosterPrice(model, "UNDO", 5, 9) == 700);
  CHECK(rules::BoosterPrice(model, "UNDO", 5, -9) == 500);
}
