#pragma once

#include <string>
#include <vector>

#include "game/MinigameController.h"

class LevelGenerator;
class MinigameManager;

// Says whether the bot plays the level, and knows the seeds that are to be tried.
class MinigameBotController : public MinigameController {
  COMPONENT(MinigameBotController, MinigameController)

 public:
  void Initialize(MinigameManager& minigameManager);
  void InitSelectedSeeds();
  void SetExpectedValue(int difficulty);

  // ---- A level begins, in this order
  void InitBot();
  void CheckIfTalonCheaterIsEnabled(const std::string& levelName);
  void SetCardsToStartChecking(const LevelGenerator& levelGenerator);
  void RunBot();  // the cards are dealt

  // ---- While it is played
  void HandleTalonManipulation();  // before each draw
  void BotOnTalonEnd();            // a draw has emptied the talon

  bool IsValidateEnabled() const { return false; }
  int GetAdditionalTalonCardsCount() const { return 0; }

  bool botEnabled = false;
  int seed = 0;               // every game has it; 0 for none
  std::string selectedSeeds;  // to be tried, joined by "_"

 private:
  Ref<MinigameManager> minigameManager;
};
