/*
 * Checks the rules around a deal that need no running game, from the change of difficulty to the
 * stars for points. Where a rule has many cases, they stand in a table and one loop runs them
 * through the function. No state passes from one case to the next, so rows can be added or moved
 * freely.
 */
#include "levels/deal/DifficultyRules.h"

#include <doctest/doctest.h>

#include "levels/deal/PickByWeight.h"
#include "levels/deal/StarThresholds.h"

TEST_CASE("events make one change of the difficulty") {
  using enum DifficultyChangeEvent;
  using enum DifficultyChangeCountingMethod;
  // Each change holds an event, an amount and a rank, and the lowest rank wins: purchase and
  // lossess share rank 1, and the earlier one is expected.
  const std::vector<DifficultyChange> changes = {
      {wins, -1, 3}, {boosterused, 2, 2}, {purchase, 2, 1}, {lossess, -3, 1}};
  const std::vector<DifficultyChange> lowering = {{lossess, -3, 2}, {nextloss, -1, 1}};

  // An override of 1 or -1 leaves the raising or the lowering changes: summed with 1, the first
  // list gives 2 + 2 = 4. If none has that direction, priority and sum use the whole list, while
  // highest counts nothing. Without an override, highest adds the largest fall and the largest
  // rise, -3 + 2 = -1.
  const struct {
    std::vector<DifficultyChange> changes;
    DifficultyChangeCountingMethod method;
    int minMaxOverride;
    int amount;
    std::vector<DifficultyChangeEvent> countedEvents;
  } cases[] = {
      {{}, sum, 0, 0, {}},
      {changes, priority, 0, 2, {purchase}},
      {changes, priority, -1, -3, {lossess}},
      {changes, sum, 0, 0, {wins, boosterused, purchase, lossess}},
      {changes, sum, 1, 4, {boosterused, purchase}},
      {changes, highest, 0, -1, {lossess, boosterused}},
      {changes, highest, 1, 2, {boosterused}},
      {changes, highest, -1, -3, {lossess}},
      {lowering, priority, 1, -1, {nextloss}},
      {lowering, sum, 1, -4, {lossess, nextloss}},
      {lowering, highest, 1, 0, {}},
  };
  for (const auto& expected : cases) {
    CAPTURE(static_cast<int>(expected.method));
    CAPTURE(expected.minMaxOverride);
    const DifficultyDifference difference = GetDifficultyDiffrenceFromEvents(
        expected.changes, expected.method, expected.minMaxOverride);
    CHECK(difference.amount == expected.amount);
    CHECK(difference.countedEvents == expected.countedEvents);
  }
}

TEST_CASE("a run of results is an event when it gets long enough") {
  using enum DifficultyChangeEvent;
  // Results run from oldest to newest and the run at the end decides: two wins or three losses are
  // enough, and a fourth loss makes nextloss instead of lossess.
  const struct {
    std::vector<bool> results;
    int gamesPlayed;
    std::vector<DifficultyChangeEvent> events;
  } cases[] = {
      {{true, false, false, false, false}, 10, {nextloss}},
      {{true, true, false, false, false}, 10, {lossess}},
      {{false, false, false, false, false}, 3, {lossess}},  // the earlier ones were never played
      {{false, false, false, false, false}, 2, {}},
      {{false, true, true, true, true}, 10, {wins}},
      {{true, true, false, true, true}, 10, {wins}},
      {{true, true, true, false, true}, 10, {}},
      {{false, false}, 10, {}},
  };
  for (const auto& expected : cases) {
    CHECK(GetWinLoseEvents(expected.results, expected.gamesPlayed, 2, 3) == expected.events);
  }
  CHECK(GetWinLoseEvents({true, true}, 10, -1, -1).empty());  // the model wants none
}

TEST_CASE("a level is not played with the same seed twice while there is another") {
  CHECK(GetSeedCandidates("11_22_33", 22) == std::vector{11, 33});
  CHECK(GetSeedCandidates("22", 22) == std::vector{22});
  CHECK(GetSeedCandidates("22_22", 22).empty());
  CHECK(GetSeedCandidates("", 0).empty());
  CHECK(SplitNumbers("-1_0_x_2y__3") == std::vector{-1, 0, 3});
}

TEST_CASE("an entry is picked as often as it is heavy") {
  const std::vector<int> weights = {0, 10, 0, 5, 0};
  int times[5] = {};
  for (int roll = 1; roll <= 15; ++roll) {
    // The roll goes from 1 to 15, the sum of the weights, so the loop tries each possible roll
    // once.
    ++times[PickByWeight(weights, [&](int min, int max) {
      CHECK(min == 1);
      CHECK(max == 16);
      return roll;
    })];
  }
  CHECK(times[1] == 10);
  CHECK(times[3] == 5);
  CHECK(PickByWeight(std::vector{0, 0}, [](int min, int) { return min; }) == -1);
}

TEST_CASE("points are worth up to three stars") {
  // The limits 22, 33 and 44 are 40, 60 and 80 percent of 55, the sum of 1 to 10. Reaching a limit
  // exactly earns its star.
  const StarThresholds ten{.cardsCount = 10, .requirements = {40, 60, 80}};
  const struct {
    float points;
    int stars;
    std::pair<int, int> range;
  } cases[] = {{0, 0, {0, 1}}, {21.9f, 0, {0, 1}}, {22, 1, {1, 2}}, {33, 2, {2, 3}},
      {44, 3, {3, 3}}, {55, 3, {3, 3}}};
  for (const auto& expected : cases) {
    CAPTURE(expected.points);
    CHECK(ten.GetHowManyStars(expected.points) == expected.stars);
    CHECK(ten.GetCurrentProgressStarRange(expected.points) == expected.range);
  }
  CHECK(StarThresholds{.cardsCount = 10}.GetHowManyStars(0) == 3);  // nothing is required
}
