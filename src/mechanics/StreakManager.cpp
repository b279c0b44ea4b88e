#include "mechanics/StreakManager.h"

DESCRIBE(StreakManager)

void StreakManager::OnMinigameStart() {
  currentStreakValue = streakCoinsRewardSum = 0;
  isRewardRunning = false;
}
