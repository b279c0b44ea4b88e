#pragma once

#include <string>
#include <vector>

#include "mechanics/Reward.h"
#include "screens/State.h"

// What the server gives to make up for something. The player has it when he collects it.
struct CompensationStateParam : StartParameter {
  int coins() const;  // among the rewards

  std::string message;  // empty: the usual words
  std::vector<RewardWrapper> rewards;
  Present present;  // until he has it
};
