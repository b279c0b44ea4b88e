#pragma once

#include <string>
#include <vector>

#include "framework/Manager.h"
#include "levels/deal/DifficultyRules.h"

class DifficultyConfig;
class InitialData;

enum class DifficultySelectionType { weighted, custom, eventBased };
NAMES(DifficultySelectionType, weighted, custom, eventBased)

// Decides how hard the next level is, and with it the seed of its deal: the model names for each
// level and difficulty the seeds that are known to play like that. docs/model.md explains the three
// ways to choose.
class DifficultyManager : public Manager {
  COMPONENT(DifficultyManager, Manager)

 public:
  void Init() override;

  // ---- At the start of the game
  void OnInitialProgress(InitialData& data);
  void OnInitialData(InitialData& data);

  // What the server remembers; the events are a list of their numbers, as text.
  void SetDifficulty(int difficulty, const std::string& events);
  std::string EventsAsText() const;
  void SetDifficultySelectionType(int progress);

  int GetLevelSeed(const std::string& levelName);  // chooses the difficulty, too; 0: no seed
  int GetRealDifficulty(const std::string& levelName) const;

  // ---- What happens to the player
  void AddToGamesPlayed();
  void AddBoosterCount(int countToChangeDifficulty);  // 100 make an event
  void AddEvent(DifficultyChangeEvent event, bool checkCointaining);
  void TryAddWinLoseEvent(const std::vector<bool>& playerResults);  // the latest one last

  // From 1, and 0 before the first start. A new player's lessons and leagues have difficulties of
  // their own; the player's goes on where it was.
  int currentDifficulty = 0;  // of the level that was chosen last
  int playersDifficulty = 0;  // that follows from how he fares; the server remembers it

  std::vector<DifficultyChangeEvent> currentEvents;  // since the last choice by events
  Ref<DifficultyConfig> difficultyConfig;            // by which the bot sorts seeds
  int difficultyTiersAmount = 5;                     // the highest difficulty that events lead to

 private:
  void Validate() const override;
  void InitManager();  // the model has arrived
  void SetStartingDifficulty();
  void ChangeDifficulty(int difficulty);  // and saves it
  int GetDifficulty();
  int GetWeightedDifficulty();
  int GetCustomDifficulty(const std::string& possibilities);
  int GetEventBasedDifficulty();
  DifficultyDifference GetEventsDifference() const;
  int GetFlowDifference() const;  // what the scheme adds in this game

  DifficultyChangeCountingMethod countingMethod = DifficultyChangeCountingMethod::sum;
  DifficultySelectionType selectionType = DifficultySelectionType::custom;
  std::vector<int> difficultyDeviationScheme;  // what each game in turn adds
  int boosterCount = 0;
  std::string raport;  // why the last choice by events came out as it did
};
