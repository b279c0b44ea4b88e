#pragma once

#include "engine/Log.h"
#include "engine/Routine.h"
#include "framework/Manager.h"
#include "protocol/MessageTypes.h"

// Leads the player from the login to the first screen, and keeps what the game must remember about
// him on this device.
class GameplayManager : public Manager {
  COMPONENT(GameplayManager, Manager)

 public:
  void Init() override;

  void HandleGameStart();  // all that the first screen needs is here

  // A level is won and left: the garden, as long as no story has to be told.
  virtual void OnLevelEnded();

  // The star of the very first win stays in the air until a tutorial hands it over. Then the story
  // goes on.
  virtual bool IsFirstWinTaught() const { return false; }
  virtual void PlaySecondTutorialStory() {}

  bool WasRodoShown() const;  // the player has read what the law wants him to
  void SetRodoShown();

  // ---- Whether to ask the player for a rating
  void OnLevelFinished(bool win);
  bool ShouldShowRateUsPopup();  // when it says yes, that counts as shown
  void OnPressedGoodRateButton();
  void OnNotPressedGoodRateButton();

 protected:
  virtual void OpenFirstScreen();  // the garden, too

 private:
  void Update() override;

  Routine HandleGameStarCO();
  void OnLogin(const messages::LoginResponse& answer);
  void OnUpdateCheck(const messages::CheckVersionResponse& answer);
  Routine ShowUpdatePopupCO();
  void OnUpdateAvaliable();
  void OpenUpdateState();
  void OnUpdateRewardsRecieved(const messages::GameUpdateNotification& update);
  void OnGameNoLongerSupported(const messages::GameNoLongerSupportedNotification&);
  void OnPopupShown(int levelProgress);
  void DampLogsToFile();

  // For developers: all that is logged goes to files in the game's data folder, every five minutes.
  bool dumpLogsToFile = false;
  std::vector<LogEntry> logs;  // not written yet
  Logger::Subscription logSubscription;
  float currentLogWaitTime = 0;  // seconds
};
