/*
 * Reads a condition's values under keys made of its name and a field, such as "shovel.priority"
 * for index 3. Missing values become priority 10, talon -1 and modifier 2.
 */
#include "model/PowerUpAnimationModule.h"

const char* PowerUpAnimationModule::GetPowerUpConditionName(int index) {
  switch (index) {
    case SCISSORS_CONDITION_INDEX: return "scissors";
    case SHOVEL_CONDITION_INDEX: return "shovel";
    case SHOVEL_FINISHER_CONDITION_INDEX: return "shovel_finisher";
    // Index 1 ends up here, and so does an index outside 1 to 4: 7 reads the wildcard's values.
    default: return "wildcard";
  }
}

static std::string ConditionKey(int index, const char* value) {
  return std::string(PowerUpAnimationModule::GetPowerUpConditionName(index)) + "." + value;
}

int PowerUpAnimationModule::GetPowerUpConditionPriority(int index) const {
  return settings->GetInt(ConditionKey(index, "priority"), 10);
}

int PowerUpAnimationModule::GetPowerUpConditionMaxTalon(int index) const {
  return settings->GetInt(ConditionKey(index, "maxTalon"), -1);
}

int PowerUpAnimationModule::GetPowerUpConditionModifier(int index) const {
  return settings->GetInt(ConditionKey(index, "modifier"), 2);
}
