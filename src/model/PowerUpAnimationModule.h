#pragma once

#include <array>

#include "model/ModelModule.h"

// When a booster's button draws attention to itself. There are four such conditions.
class PowerUpAnimationModule : public ModelModule {
 public:
  static constexpr int WILDCARD_CONDITION_INDEX = 1;
  static constexpr int SCISSORS_CONDITION_INDEX = 2;
  static constexpr int SHOVEL_CONDITION_INDEX = 3;
  static constexpr int SHOVEL_FINISHER_CONDITION_INDEX = 4;

  static std::array<int, 4> GetAllPowerUpConditionIndexes() { return {1, 2, 3, 4}; }
  static const char* GetPowerUpConditionName(int index);  // as in the keys of its values

  int GetPowerUpConditionPriority(int index) const;  // the highest goes first
  int GetPowerUpConditionMaxTalon(int index) const;  // cards; at -1 the condition never holds
  int GetPowerUpConditionModifier(int index) const;
};
