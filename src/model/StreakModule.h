#pragma once

#include <fmt/core.h>

#include "model/ModelModule.h"

// How likely each streak reward is, and how much it gives.
class StreakModule : public ModelModule {
 public:
  int GetRewardWeight(std::string_view id) const {
    return settings->GetInt(fmt::format("reward.weight.{}", id));
  }
  int GetRewardValue(std::string_view id) const {
    return settings->GetInt(fmt::format("reward.value.{}", id));
  }
};
