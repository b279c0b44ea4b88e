#pragma once

#include <string>
#include <vector>

#include "framework/Manager.h"

class BotConfig;
class DifficultyConfig;

// Lets the bot play the seeds that the model lists, and finds those that are not as hard as their
// difficulty says.
class ModelValidationManager : public Manager {
  COMPONENT(ModelValidationManager, Manager)

 public:
  void Init() override;
  void OnInit();  // at the start of the game

  // From now on the bot gets all levels of the model, unless it has been given some of them.
  void PrepareSceneForLevelsQueueValidation();

  // ---- The bot says what it does
  void ChangeSeedsIfNeeded(const std::string& levelName);  // it begins with that level
  void CheckIfInCorrectBucket(const std::string& id, int seed);

  bool validateQueue = false;
  bool omitTutLevels = true;                // those whose faces are fixed
  int startIndex = 1;                       // of the first level, in the model's order
  std::vector<std::string> contradictions;  // a sentence each

 private:
  void Validate() const override;
  void FillLevelsQueueFromModel();

  Ref<BotConfig> levelQueueBotConfig;
  Ref<DifficultyConfig> allBucketsConfig;
  std::string winningBucket = "winning", losingBucket = "losing";
  std::vector<int> winningSeeds, losingSeeds;  // of the level that is played
};
