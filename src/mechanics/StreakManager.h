#pragma once

#include <vector>

#include "framework/Manager.h"
#include "levels/deal/LevelScenario.h"
#include "levels/deal/Card.h"

// Counts board cards taken in a row, and pays for full streaks.
class StreakManager : public Manager {
  COMPONENT(StreakManager, Manager)

 public:
  void Init() override {}
  void OnMinigameStart();
  void GenerateRewards() {}
  void OnBoardCard() { ++currentStreakValue; }
  void OnTalonCard() { currentStreakValue = 0; }
  void OnUndoCard(int streakValue) { currentStreakValue = streakValue; }
  void RevertReward() {}
  void AddInitializedCard(const Card& card) {}
  std::vector<OutcomeRewardWrapper> GetDefalutRewardWrappers() const { return {}; }
  void SetScenarioRewards(const std::vector<OutcomeRewardWrapper>& rewards) {}

  int currentStreakValue = 0;
  int currentMaxStreak = 0;  // the length of the current goal
  int streakCoinsRewardSum = 0;
  bool isRewardRunning = false;
};
