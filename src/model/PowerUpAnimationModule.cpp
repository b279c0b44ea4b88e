#include "model/PowerUpAnimationModule.h"

namespace {

std::string ConditionKey(int index, const char* value) {
  switch (index) {
    case PowerUpAnimationModule::SCISSORS_CONDITION_INDEX: return std::string("scissors.") + value;
    case PowerUpAnimationModule::SHOVEL_CONDITION_INDEX: return std::string("shovel.") + value;
    case PowerUpAnimationModule::SHOVEL_FINISHER_CONDITION_INDEX:
      return std::string("shovel_finisher.") + value;
    default: return std::string("wildcard.") + value;
  }
}

}  // namespace

int PowerUpAnimationModule::GetPowerUpConditionPriority(int index) const {
  return settings->GetInt(ConditionKey(index, "priority"), 10);
}

int PowerUpAnimationModule::GetPowerUpConditionMaxTalon(int index) const {
  return settings->GetInt(ConditionKey(index, "maxTalon"), -1);
}

int PowerUpAnimationModule::GetPowerUpConditionModifier(int index) const {
  return settings->GetInt(ConditionKey(index, "modifier"), 2);
}
