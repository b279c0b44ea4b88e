#pragma once

#include <string>
#include <vector>

#include "game/MinigameController.h"

class LevelGenerator;
class MinigameManager;

// Says whether the bot plays the levels, and which seeds a developer wants to try. While it plays,
// everything that takes time ends inside the call that starts it.
class MinigameBotController : public MinigameController {
  COMPONENT(MinigameBotController, MinigameController)

 public:
  void Initialize(MinigameManager& minigameManager);
  void InitSelectedSeeds();
  void SetNextSeedFromList();  // there must be one
  void ResetSeedIndex() { currentSeedIndex = 0; }

  // What the bot itself will do: play a level, and change the talon so that the level ends as it
  // is meant to.
  void SetExpectedValue(int difficulty) {}
  void InitBot() {}
  void CheckIfTalonCheaterIsEnabled(const std::string& levelName) {}
  void SetCardsToStartChecking(const LevelGenerator& levelGenerator) {}
  void RunBot() {}
  void HandleTalonManipulation() {}
  void BotOnTalonEnd() {}

  bool botEnabled = false;
  int seed = 0;               // every game has it; 0 for none
  std::string selectedSeeds;  // to be tried, joined by "_"

 private:
  std::vector<int> seedsList;
  int currentSeedIndex = 0;
};
