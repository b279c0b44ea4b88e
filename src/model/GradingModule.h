#pragma once

#include <fmt/core.h>

#include "model/ModelModule.h"

// How stars are earned. All values are percent of the points that a perfect game of the level
// earns.
class GradingModule : public ModelModule {
 public:
  int GetStarRequirement(int starCount) const {  // 1 to 3
    return settings->GetInt(fmt::format("star.requirement.{}", starCount));
  }
  int GetStreakBonus(int streak) const {
    return settings->GetInt(fmt::format("streak.bonus.{}", streak));
  }
  int GetTalonCardBonus() const { return settings->GetInt("talon.card.bonus"); }
};
