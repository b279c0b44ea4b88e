#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Action.h"
#include "screens/State.h"

class Picture;

enum class PurseStateType { SpecialItem, Coins, Tournament, Mission };

// What a player would lose who gives up a level, for the warning in "PurseState". It stands here
// because the level, below that screen, sends him there.
struct PurseStateParam : StartParameter {
  using StartParameter::StartParameter;

  PurseStateType type = PurseStateType::Coins;
  Action action;             // gives up
  int purseItemsNumber = 0;  // so much is at stake; of a mission, its points
  int missionGoal = 0;       // of which the mission wants so many
  std::string itemId;        // "coins" shows the purse
  Ref<Picture> sprite;       // of the item, if any
};

// Others who know of something that giving up would cost. The first answer is shown; null: nothing.
struct LevelStakes {
  using Ask = std::function<std::shared_ptr<PurseStateParam>()>;

  Ask ofMission, ofCompetition;
};
