#pragma once

#include <string>
#include <vector>

#include "mechanics/Reward.h"

// How long streaks are, and what a completed one pays. Each undone streak steps back by one reward.
class StreakRules : public Asset {
  COMPONENT(StreakRules, Asset)

 public:
  virtual RewardWrapper GetReward() = 0;   // for the streak that is completed now
  virtual RewardWrapper PeekReward() = 0;  // for the next one
  virtual void GenerateRewards() {}        // for a new level
  virtual void OnRewardReverted() {}

  // Cards for a streak at that level. Each level needs one more, up to a limit.
  virtual int GetNextStreakAmount(int currentStreakLevel) const;

  int initialStreakAmount = 3;
};

// Rewards by the weights and amounts of the model, drawn by the level's seed. A level may begin
// with rewards of its own.
class ModelStreakRules : public StreakRules {
  COMPONENT(ModelStreakRules, StreakRules)

 public:
  static constexpr const char* DEFAULT_REWARD_ID = "EXTRA_CARD_1";

  RewardWrapper GetReward() override;
  RewardWrapper PeekReward() override;
  void GenerateRewards() override;
  void OnRewardReverted() override;
  int GetNextStreakAmount(int currentStreakLevel) const override;

  int maxStreakAmount = 7;

 private:
  std::string PickByWeight() const;

  std::vector<std::string> customRewardIDs;
  std::vector<int> pseudoRandomNumbers;  // one for each streak, the last for all after it
  int currentRewardIndex = 0;            // streaks that were paid
};

// Rewards of a list, by chance.
class RandomSteadyStreakRules : public StreakRules {
  COMPONENT(RandomSteadyStreakRules, StreakRules)

 public:
  RewardWrapper GetReward() override;
  RewardWrapper PeekReward() override;

 private:
  void Validate() const override;

  std::vector<RewardWrapper> rewards;
  int peekedRewardIndex = -1;
};

// Rewards as the deal has planned them for the level; the last one is paid again and again.
class ScenarioStreakRules : public StreakRules {
  COMPONENT(ScenarioStreakRules, StreakRules)

 public:
  void ClearRewards();
  void AddReward(RewardData reward) { rewards.push_back(std::move(reward)); }

  RewardWrapper GetReward() override;
  RewardWrapper PeekReward() override;
  void OnRewardReverted() override;

 private:
  std::vector<RewardData> rewards;
  int currentIndex = 0;
};
