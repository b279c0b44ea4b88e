#pragma once

#include <string>
#include <vector>

#include "mechanics/Reward.h"

// A row in the table of a competition.
struct LeagueLeaderboardSlotData {
  int rank = 0;
  std::string playerName;
  int trophyCount = 0;  // points
  Ref<Picture> playerSprite, trophySprite;
  std::vector<RewardWrapper> rewards;  // that the place wins
  bool isPlayer = false;
};
