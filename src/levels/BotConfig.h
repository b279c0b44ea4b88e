#pragma once

#include <string>
#include <vector>

#include "engine/Content.h"
#include "levels/BotStrategy.h"

enum class BotProcess {
  PlayLevel,      // finds out how hard seeds are
  SetCoeficient,  // how many cards there are to choose from
  Validate,       // that a level can always be cleared
};
NAMES(BotProcess, PlayLevel, SetCoeficient, Validate)

enum class LevelFilter { Vanilla, Tutorial, WildCard, None };
NAMES(LevelFilter, Vanilla, Tutorial, WildCard, None)

// What the bot plays, how often, and how well.
class BotConfig : public Asset {
  COMPONENT(BotConfig, Asset)

 public:
  void FilterLevels();
  const std::string& GeNextLevelNameSetup(int index) const { return filteredLevels.at(index); }

  std::vector<std::string> levels;  // their names
  std::vector<LevelFilter> levelFilters;
  std::vector<std::string> filteredLevels;  // those that it plays, in this order

  int runsPerSeed = 1;
  int seedAmount = 100;           // random ones, as long as none are given
  int talonAdditionInterval = 0;  // each further pass over a level has so many more talon cards
  int talonAdditionAmount = 0;    // of such passes
  int cardsLeftCutoff = 1000;     // runs that leave more on the board don't count
  BotProcess process = BotProcess::PlayLevel;

  std::vector<BotStrategyName> strategiesQueue;  // the last one leaves a single card
  std::vector<BotStrategyName> mistakeStrategies;
  int botMistakePrc = 0;  // how often one of those takes the place of the first, in percent
  float depthToStreakPriority = 0;
  float revealsToStackRation = 0;

 private:
  void Validate() const override;
};
