#pragma once

#include <string>

#include "framework/Manager.h"

class InitialData;

// What the player has reached. As long as no server keeps it, this device does.
class PlayerDataManager : public Manager {
  COMPONENT(PlayerDataManager, Manager)

 public:
  void Init() override;  // after the managers that it fills
  void SetFirstSession(InitialData& data);

  // A level was won, and its reward is the player's. Progress grows with a level played for the
  // first time alone.
  void SaveLevelWonResult(int levelNum, int levelCoins);
  void Save();  // coins, stars, boosters and progress as they are now

  // What has changed within a level.
  void SaveCurrency(int delta);
  void AddBooster(const std::string& id, int delta);
  void SaveFreeEntries(int delta);
  void PurchasBooster(const std::string& id, int usages);  // takes its price

  // What decides how hard the next levels are.
  void SaveMinigameResults(int length, bool result);  // the latest result, and how many count
  void SetDifficultyLevel(int delta);
  void SaveDifficultyEvents();

  bool isFirstSession = false;
  int startCoins = 0;
  int startBoosters = 0;  // of each kind
};
