#pragma once

#include <memory>
#include <string>

#include "engine/Routine.h"
#include "framework/Manager.h"
#include "protocol/MessageTypes.h"

class InitialData;
class LevelResultEvent;

// The player's account. The server keeps it, so the game asks for each change here. It shows its
// own idea at once; when the answer comes, what that says is true.
class PlayerDataManager : public Manager {
  COMPONENT(PlayerDataManager, Manager)

 public:
  void Init() override;

  // ---- At the start of the game
  void InitPlayerData();  // asks where the player stands, and hands it out: see InitialData
  void SetFirstSession(InitialData& data);

  // ---- Changes
  void SaveCurrency(int delta);
  void SaveStars(int delta);
  void SaveFreeEntries(int delta);
  void AddBooster(const std::string& id, int delta);
  void PurchasBooster(const std::string& id, int usages);  // takes its price
  void SaveMinigameProgress(int progress);                 // for developers

  // What decides how hard the next levels are.
  void SaveMinigameResults(int length, bool result);  // the latest result, and how many count
  void SetDifficultyLevel(int delta);
  void SaveDifficultyEvents();

  // A level has ended. The callback runs when the server has booked it, before the new balances are
  // there.
  void SaveLevelWinResult(int levelNum, int stars, int boostersUsed, Action callback);
  void SaveLevelLostResult(int levelNum, int boostersUsed, Action callback = {});

  void OnPlayerMessage(const messages::PlayerMessage& record);

  bool isFirstSession = false;

 private:
  Routine HandOutCO(std::shared_ptr<const messages::InitResponse> answer);
  void SaveLevelResult(bool won, int levelNum, int stars, int boostersUsed, Action callback);
  void OnSaveLevelResult(const messages::FinishedLevelResponse& answer);
  void ShowThatLevelsAreOver();

  Ref<InitialData> initialDataEvent;
  Ref<LevelResultEvent> levelResultEvent;
};
