/*
 * Checks the bot's settings and derives the levels it plays. FilterLevels fills filteredLevels,
 * which GeNextLevelNameSetup reads by index, so it has to run first.
 */
#include "levels/BotConfig.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Log.h"

DESCRIBE(BotConfig, levels, levelFilters, runsPerSeed, seedAmount, talonAdditionInterval,
    talonAdditionAmount, cardsLeftCutoff, process, strategiesQueue, mistakeStrategies,
    botMistakePrc, depthToStreakPriority, revealsToStackRation)

void BotConfig::Validate() const {
  if (std::ranges::find(levels, "") != levels.end()) {
    throw std::runtime_error("There is a level missing in levels list");
  }
  if (strategiesQueue.empty() || strategiesQueue.back() != BotStrategyName::RandomStrategy) {
    throw std::runtime_error("The last strategy must be RandomStrategy, which leaves one card");
  }
}

// "t12_b28" is one, "tut0_noCheater" isn't.
static bool IsVanilla(const std::string& name) {
  // The size is tested first, so that name[1] exists when it is read.
  return name.size() > 1 && name[1] >= '0' && name[1] <= '9' && name.find('t') != std::string::npos;
}

void BotConfig::FilterLevels() {
  Log("[BOT] filter");
  if (levelFilters.empty()) {
    filteredLevels = levels;
    return;
  }
  filteredLevels.clear();
  for (const std::string& level : levels) {
    // Each Vanilla entry counts: with two of them a level such as t12_b28 stands in the list twice
    // in a row.
    const auto times = std::ranges::count(levelFilters, LevelFilter::Vanilla);
    if (IsVanilla(level)) filteredLevels.insert(filteredLevels.end(), times, level);
  }
}
