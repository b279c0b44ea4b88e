#pragma once

#include "model/ModelModule.h"

// The wheel of fortune. Its switches are on at any number but 0.
class WheelModule : public ModelModule {
 public:
  bool IsWheelOn() const { return IsNotZero("wheel.enabled"); }
  bool IsPremiumWheelOn() const { return IsNotZero("premium.wheel.enabled"); }
  bool IsPremiumWheelOnButtonEnabled() const {
    return IsNotZero("premium.wheel.on.button.enabled");
  }
  int GetWheelJackpotProgressPrc() const { return settings->GetInt("wheelJackpotProgressPrc"); }

  // The wheel that needs no watering, from a level progress on.
  bool IsAllTimeWheelEnabled() const { return IsNotZero("wheel.alltime.enabled"); }
  int GetAllTimeWheelLevelcap() const { return settings->GetInt("wheel.alltime.levelcap", 100); }
  bool ShouldShowAllTimeWheel(int levelProgress) const {
    return IsAllTimeWheelEnabled() && levelProgress >= GetAllTimeWheelLevelcap();
  }
};
