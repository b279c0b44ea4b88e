#pragma once

#include <string>

#include "engine/Timer.h"
#include "game/MinigameStateConnector.h"
#include "player/CurrencyManager.h"
#include "screens/UIConnectedState.h"

class BoosterItem;
class GameEvent;
struct PurseStateParam;
class StreakUI;

// Which level is played.
struct MinigameStateParam : StartParameter {
  std::string levelName;   // of its file; empty: the backup level
  int levelNum = 0;        // as the player sees it
  bool isRestart = false;  // from a running game
  int levelCost = 0;       // coins that were paid for it
};

// The screen of a running level. It starts the level through the MinigameManager, shows what
// belongs to it, and ends a game that is lost or given up.
class MinigameState : public SolitaireState<MinigameStateConnector, MinigameStateParam>,
                      public ICurrencyDisplayer,
                      public IClosableUIState {
  COMPONENT(MinigameState, SolitaireState<MinigameStateConnector, MinigameStateParam>)

 public:
  static constexpr const char* BACKUP_LEVEL_NAME = "t155_b30";

  // In place of the garden, for samples of the screens that follow a level.
  static void ShowEndedLevel();

  void StartState(StartParameterPtr startParameter) override;
  void UnfreezeState() override;
  bool hideUiOnPause() const override { return false; }
  void CloseStateOnSystemButton() override;

  const std::string& levelName() const { return startParam->levelName; }
  int levelNum() const { return startParam->levelNum; }

  void GameOver();       // the player gives up, or there is nothing left to draw
  void ShowLosePanel();  // after a while, unless it is hidden before
  void HideLosePanel();
  void EnableLevelSettingsButton(bool enabled);
  void ShowUndoButton();
  void ShowPrompt(const std::string& title, const std::string& text, Ref<Picture> picture);
  void HidePrompt();
  void PlayPowerUpAnimation(const std::string& boosterId);
  void HideUndoButton();
  Booster* FindBooster(const BoosterItem& item) const;  // null when the level has no such button

  void UpdateStarProgress(float current, int fromStar, int toStar, float minimum, float maximum);
  void SetStar(int star, bool value);
  void ShowCardsPrompt(const std::vector<Card>& cards, const Action& callback);
  void DisableGradingPanel();
  void DisableStreakPanel();
  void UpdateScore(int score);

  void AnimateDisplayer(int coins, bool showValue) override;
  void SetDisplayer(int coins) override;

  StreakUI* streakUI() const { return connector() ? connector()->streakUI() : nullptr; }

 private:
  void Fill(MinigameStateConnector& ui) override;
  void OpenSettings();
  Routine StartEffectsCO();
  void ShowLosePanelNow();
  void MoveLosePanel(const char* trigger, const char* former);
  void ShowDeveloperTools();
  void StartDebugGame();  // the deal waits for it
  void WinAtOnce();
  void PlayNextSeed();
  std::shared_ptr<PurseStateParam> WhatIsAtStake() const;  // null: he may go at once
  void EndGame();
  void ShowLoseScreen();

  Ref<GameEvent> startGameEvent, gameOverEvent;
  Ref<Template> windEffect;       // carries the cards of a lost game away
  bool isLosePanelShown = false;  // or about to be
  Timer losePanelTimer;
  bool isPromptShown = false;  // what the tool in the player's hand does
};
