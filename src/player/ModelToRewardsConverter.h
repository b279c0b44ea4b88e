#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/MessageTypes.h"

struct RewardWrapper;

// Lists of rewards, as server and model write them.
struct ModelToRewardsConverter {
  static constexpr char separator = '@';

  // "CURRENCY@SCISSORS" and "500@2" are 500 coins and two scissors. Unknown rewards are left out.
  // Nothing when the two lists don't fit together, which is logged; throws for an amount that is no
  // number.
  static std::optional<std::vector<RewardWrapper>> GetWrappersFromData(
      const std::string& amounts, const std::string& types);

  // Coins, free levels, stars, then boosters. One that isn't known stays, without its reward.
  static std::vector<RewardWrapper> ConvertCompensationRewards(
      const messages::CompensationNotification& compensation);
};
