/*
 * Decides how many cards a streak needs and which reward it pays, in three ways: by weighted
 * draws, by chance from a list, or by a plan. PeekReward shows what the next GetReward will pay,
 * and GetReward moves on. The model and the plan do this with an index that OnRewardReverted takes
 * back by one.
 */
#include "mechanics/StreakRules.h"

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "game/MinigameManager.h"
#include "mechanics/StreakManager.h"
#include "model/ModelManager.h"
#include "model/StreakModule.h"

DESCRIBE(StreakRules, initialStreakAmount)
DESCRIBE(ModelStreakRules, maxStreakAmount)
DESCRIBE(RandomSteadyStreakRules, rewards)
DESCRIBE(ScenarioStreakRules)

namespace {

constexpr int longestStreak = 7;    // for which the bar has room
constexpr int drawsPerLevel = 100;  // always: whatever is drawn later must not depend on the model

const StreakModule& RewardModel() { return *ModelManager::GetModule<StreakModule>(); }

}  // namespace

int StreakRules::GetNextStreakAmount(int currentStreakLevel) const {
  // With the default of 3, level 0 needs 3 cards, level 2 needs 5, and level 4 and above need 7.
  return std::min(currentStreakLevel + initialStreakAmount, longestStreak);
}

// ---- By the model

int ModelStreakRules::GetNextStreakAmount(int currentStreakLevel) const {
  return std::min(currentStreakLevel + initialStreakAmount, maxStreakAmount);
}

void ModelStreakRules::GenerateRewards() {
  MinigameManager& game = TheLevel();
  const StreakManager& streaks = *Manager::Get<StreakManager>();
  const std::vector<std::string>* custom = streaks.FindCustomRewards(game.levelName);
  // A copy, made anew for each level; without an entry it is empty and all rewards are drawn.
  customRewardIDs = custom ? *custom : std::vector<std::string>();
  currentRewardIndex = 0;

  int weight = 0;
  for (const Ref<Reward>& reward : streaks.rewards) {
    weight += RewardModel().GetRewardWeight(reward->id);
  }
  pseudoRandomNumbers.resize(drawsPerLevel);
  for (int& number : pseudoRandomNumbers) number = game.SeededRandomRange(1, weight + 1);
}

// Walks through the rewards and takes off each weight until the number fits. With weights 5, 0 and
// 10, the number 7 leaves 2 after the first, skips the second and picks the third. GenerateRewards
// must have filled the numbers, or at() throws.
std::string ModelStreakRules::PickByWeight() const {
  const size_t last = pseudoRandomNumbers.size() - 1;
  int number = pseudoRandomNumbers.at(std::min<size_t>(currentRewardIndex, last));
  for (const Ref<Reward>& reward : Manager::Get<StreakManager>()->rewards) {
    const int weight = RewardModel().GetRewardWeight(reward->id);
    if (number <= weight) return reward->id;
    number -= weight;
  }
  LogError("jakis fakap");  // no reward has a weight in the model
  return DEFAULT_REWARD_ID;
}

RewardWrapper ModelStreakRules::PeekReward() {
  // Both lists share one index: after two custom rewards, the third streak uses the third number,
  // not the first.
  const bool isCustom = currentRewardIndex < static_cast<int>(customRewardIDs.size());
  const std::string id = isCustom ? customRewardIDs[currentRewardIndex] : PickByWeight();
  return {RewardModel().GetRewardValue(id), Manager::Get<StreakManager>()->GetRewardFromId(id)};
}

RewardWrapper ModelStreakRules::GetReward() {
  const RewardWrapper reward = PeekReward();
  ++currentRewardIndex;
  return reward;
}

void ModelStreakRules::OnRewardReverted() {
  currentRewardIndex = std::max(0, currentRewardIndex - 1);
}

// ---- By chance

void RandomSteadyStreakRules::Validate() const {
  if (rewards.empty()) throw std::runtime_error("There is no reward to draw from");
}

RewardWrapper RandomSteadyStreakRules::PeekReward() {
  // The draw is kept until GetReward takes it, so repeated peeks and the payment agree. -1 means
  // that nothing is drawn yet.
  if (peekedRewardIndex < 0) {
    peekedRewardIndex = App::State<Random>().Below(static_cast<int>(rewards.size()));
  }
  return rewards[peekedRewardIndex];
}

RewardWrapper RandomSteadyStreakRules::GetReward() {
  const RewardWrapper reward = PeekReward();
  peekedRewardIndex = -1;
  return reward;
}

// ---- By plan

void ScenarioStreakRules::ClearRewards() {
  rewards.clear();
  currentIndex = 0;
}

RewardWrapper ScenarioStreakRules::PeekReward() {
  if (rewards.empty()) return {};  // the model gives no reward any weight
  // The index may run past the end, which keeps undo exact: after three payments from two rewards
  // it is 3, and one undo makes it 2, still the last reward.
  return rewards[std::min<size_t>(currentIndex, rewards.size() - 1)].ToWrapper();
}

RewardWrapper ScenarioStreakRules::GetReward() {
  const RewardWrapper reward = PeekReward();
  ++currentIndex;
  return reward;
}

void ScenarioStreakRules::OnRewardReverted() { currentIndex = std::max(0, currentIndex - 1); }
