#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/MinigameController.h"

class BotConfig;
class LevelGenerator;
class LevelInfo;
class MinigameManager;
class SolitaireBot;
class TalonLoseManiputalionConfig;
class TalonManipulation;

// Says whether the bot plays the levels, and which seeds a developer wants to try. While it plays,
// everything that takes time ends inside the call that starts it.
//
// In an ordinary game whose faces are not dealt by plan, it steers the talon instead: the level
// ends about as the chosen difficulty means it to.
class MinigameBotController : public MinigameController {
  COMPONENT(MinigameBotController, MinigameController)

 public:
  MinigameBotController();
  ~MinigameBotController() override;

  void ReadBuild();  // whether the bot plays; a custom build leaves that to content
  void Initialize(MinigameManager& minigameManager);
  void InitSelectedSeeds();
  void SetNextSeedFromList();  // without a list, another one is made
  void ResetSeedIndex() { currentSeedIndex = 0; }

  // ---- The level's life
  void InitBot();  // it is loaded
  void CheckIfTalonCheaterIsEnabled(const std::string& levelName);
  void SetCardsToStartChecking(const LevelGenerator& levelGenerator);
  void RunBot();                   // the cards are dealt
  void HandleTalonManipulation();  // a card is about to be drawn
  void SetExpectedValue(int difficulty);

  // ---- The bot
  SolitaireBot& bot();  // from the first level on
  void SetBotConfig(Ref<BotConfig> config) { botConfig = config; }
  std::string GetBotLevelName(int index);  // "": it has no such level
  bool IsValidateEnabled() const;
  bool ShouldGenerateNewSeed();
  int GetAdditionalTalonCardsCount() const;
  void AppendRewardToBot(const std::string& reward);
  void PlayOn();
  void OnNextLevelLoaded();
  void LoadNextLevel();
  void OnLevelPlayed(const LevelInfo& level);  // with one length of its talon

  bool botEnabled = false;
  bool debugBot = false;      // it plays so that one can watch it
  float debugWaitTime = 0.5;  // seconds between two moves then
  Ref<BotConfig> botConfig;
  int seed = 0;               // every game has it; 0 for none
  std::string selectedSeeds;  // to be tried, joined by "_"
  std::vector<int> seedsList;
  std::function<void(const LevelInfo&)>
      onLevelPlayed;  // instead of two files among the game's data

 private:
  void Validate() const override;

  Ref<MinigameManager> minigameManager;
  int currentSeedIndex = 0;
  std::unique_ptr<SolitaireBot> _bot;

  // The steering
  Ref<TalonLoseManiputalionConfig> maniputationConfig;
  std::unique_ptr<TalonManipulation> manipulation;  // of this level
  bool cheaterEnabled = false;
  bool expectedResult = false;   // the player is meant to win
  int cardsToStartChecking = 0;  // with at most so many cards in the talon
};
