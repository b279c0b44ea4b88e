#include "story/SagaManager.h"

#include <algorithm>

#include "player/InitialData.h"
#include "protocol/Messages.h"

DESCRIBE(SagaManager, AssignWheelLevels, AskForSaga)

void SagaManager::AssignWheelLevels(InitialData& data) {
  wheelLevels.clear();
  for (const int level : data->wheelslevels()) {
    if (std::ranges::find(wheelLevels, level) == wheelLevels.end()) wheelLevels.push_back(level);
  }
}
