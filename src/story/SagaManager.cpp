#include "story/SagaManager.h"

#include <algorithm>

#include "game/MinigameManager.h"
#include "net/NetworkManager.h"
#include "player/InitialData.h"
#include "protocol/Messages.h"
#include "rules/LevelStars.h"

DESCRIBE(SagaManager, AssignWheelLevels, AskForSaga)

void SagaManager::AssignWheelLevels(InitialData& data) {
  wheelLevels.clear();
  for (const int level : data->wheelslevels()) {
    if (std::ranges::find(wheelLevels, level) == wheelLevels.end()) wheelLevels.push_back(level);
  }
}

void SagaManager::AskForSaga() { Get<NetworkManager>()->GetSagaRequest(Do(&SagaManager::GetSaga)); }

void SagaManager::GetSaga(const messages::GetLevelsGradingResponse& answer) {
  const std::vector<int32_t> grading(answer.grading().begin(), answer.grading().end());
  levelStars.clear();
  for (int level = 1; level <= Get<MinigameManager>()->levelProgress; ++level) {
    levelStars.push_back(rules::GetLevelStars(grading, level));
  }
}
