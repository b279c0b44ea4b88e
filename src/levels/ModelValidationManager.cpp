/*
 * Turns the bot into a check of the model's seed lists while validateQueue is set. OnInit hands
 * the bot its queue of levels and the difficulty manager its buckets. For each level the bot then
 * calls ChangeSeedsIfNeeded, which passes on the seeds and remembers the easy and the hard ones,
 * and later CheckIfInCorrectBucket, which compares the bucket a seed landed in with those two
 * lists.
 */
#include "levels/ModelValidationManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "engine/Log.h"
#include "game/MinigameManager.h"
#include "levels/BotConfig.h"
#include "levels/DifficultyBucket.h"
#include "levels/DifficultyManager.h"
#include "levels/LevelGenerator.h"
#include "levels/MinigameBotController.h"
#include "model/DifficultyModule.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "net/ConnectionInfoManager.h"
#include "net/ProductionSettings.h"
#include "net/ResourcesManager.h"

DESCRIBE(ModelValidationManager, levelQueueBotConfig, allBucketsConfig, winningBucket, losingBucket,
    validateQueue, omitTutLevels, startIndex, OnInit)

void ModelValidationManager::Validate() const {
  if (!levelQueueBotConfig) throw std::runtime_error("Its bot config is not assigned");
  if (!allBucketsConfig) throw std::runtime_error("Its buckets are not assigned");
}

void ModelValidationManager::Init() {
  const ConnectionInfoManager* connection = Manager::Get<ConnectionInfoManager>();
  // Outside a custom build the production settings overrule whatever was set before.
  if (connection && !connection->IsGameCustom()) {
    validateQueue = ProductionSettings::Get().validatModel;
  }
  if (validateQueue) Log("!!!LEVELS QUEUE WILL BE VALIDATED!!!");
}

void ModelValidationManager::OnInit() {
  if (validateQueue) PrepareSceneForLevelsQueueValidation();
}

void ModelValidationManager::PrepareSceneForLevelsQueueValidation() {
  // Filled only while empty, so preparing twice does not queue the levels twice.
  if (levelQueueBotConfig->levels.empty()) FillLevelsQueueFromModel();
  TheLevel().minigameBotController().SetBotConfig(levelQueueBotConfig);
  Manager::Get<DifficultyManager>()->difficultyConfig = allBucketsConfig;
}

void ModelValidationManager::FillLevelsQueueFromModel() {
  const LevelsModule& order = *ModelManager::GetModule<LevelsModule>();
  // startIndex counts every level in the order, also those skipped below. A level that isn't there
  // locally ends the filling, but the names queued before it stay.
  for (int index = startIndex;; ++index) {
    const std::string name = order.GetLevelNameAt(index);
    if (name.empty()) return;
    if (omitTutLevels && name.find("noCheater") != std::string::npos) continue;
    if (!Manager::Get<ResourcesManager>()->GetLevelLocally(name)) {
      LogError("The level json with name " + name + " does not exist");
      return;
    }
    levelQueueBotConfig->levels.push_back(name);
  }
}

void ModelValidationManager::ChangeSeedsIfNeeded(const std::string& levelName) {
  if (!validateQueue) return;
  const DifficultyModule& difficulty = *ModelManager::GetModule<DifficultyModule>();
  // Joins the lists of several difficulties and keeps the first of equal seeds: 7, 9 and 9, 11
  // become 7, 9, 11.
  const auto seedsOf = [&](std::initializer_list<int> levels) {
    std::vector<int> seeds;
    for (const int level : levels) {
      for (const int seed : SplitNumbers(difficulty.GetSeeds(level, levelName))) {
        if (std::ranges::find(seeds, seed) == seeds.end()) seeds.push_back(seed);
      }
    }
    return seeds;
  };
  // Difficulty 3 is in neither list: its seeds are played below, but no bucket contradicts them.
  winningSeeds = seedsOf({1, 2});
  losingSeeds = seedsOf({4, 5});
  // Handed over as text because InitSelectedSeeds splits it again, so that call has to follow this
  // one.
  TheLevel().minigameBotController().selectedSeeds =
      fmt::format("{}", fmt::join(seedsOf({1, 2, 3, 4, 5}), "_"));
}

void ModelValidationManager::CheckIfInCorrectBucket(const std::string& id, int seed) {
  if (!validateQueue) return;
  const auto report = [&](const char* wanted) {
    contradictions.push_back(fmt::format(
        "Seed: {} on level {} should be {}", seed, LevelGenerator::levelName(), wanted));
    Log(contradictions.back());
  };
  const auto holds = [seed](const std::vector<int>& seeds) {
    return std::ranges::find(seeds, seed) != seeds.end();
  };
  // A seed listed for difficulty 5 that lands in the winning bucket is reported as one that should
  // be losing. Buckets other than these two are never reported.
  if (id == winningBucket && holds(losingSeeds)) report("losing");
  if (id == losingBucket && holds(winningSeeds)) report("winnning");
}
