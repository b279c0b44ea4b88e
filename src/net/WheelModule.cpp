/*
 * Gates the all-time wheel on its switch and a minimum level progress.
 */
#include "net/WheelModule.h"

#include "framework/Manager.h"
#include "game/MinigameManager.h"

bool WheelModule::ShouldShowAllTimeWheel() const {
  return IsAllTimeWheelEnabled() &&
         Manager::Get<MinigameManager>()->GetLevelProgress() >= GetAllTimeWheelLevelcap();
}
