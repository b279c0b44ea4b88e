#pragma once

#include <string>

#include "player/CurrencyDisplayerUIConnector.h"
#include "player/CurrencyManager.h"
#include "screens/UIConnectedState.h"

class Text;

// Which level was lost, and what the player keeps.
struct LoseGameStateParam : StartParameter {
  using StartParameter::StartParameter;

  std::string levelName;
  int levelNum = 0;  // as the player counts
  int coins = 0;     // that streaks have paid
  int cardCoins = 0;
  int levelCost = 0;
};

class LoseGameStateConnector : public CurrencyDisplayerUIConnector {
  COMPONENT(LoseGameStateConnector, CurrencyDisplayerUIConnector)

 public:
  void Init(const LoseGameStateParam& lost);

 private:
  void SetCostText();

  int levelCost = 0;
  Ref<Text> levelText, cardsCoinsText, streakCoinsText, sumCoinsText, costText, freeLevelText;
  // One of each two is shown. A competition that is over allows no other try.
  Ref<SceneObject> paidEntriesObject, freeEntriesObject;
  Ref<SceneObject> retryButton, finishButton;
};

// The player may try the level again, for its price, at the same table. Or he goes home.
class LoseGameState : public SolitaireState<LoseGameStateConnector, LoseGameStateParam>,
                      public ICurrencyDisplayer,
                      public IClosableUIState {
  COMPONENT(LoseGameState, SolitaireState<LoseGameStateConnector, LoseGameStateParam>)

 public:
  void UnfreezeState() override;
  void CloseStateOnSystemButton() override { ExitGame(); }
  StartParameterPtr Sample() override;

  void AnimateDisplayer(int coins, bool showValue) override;
  void SetDisplayer(int coins) override;

 private:
  void Fill(LoseGameStateConnector& ui) override;

  void GoToGameplay();
  void OnEntered(const std::string& levelName);
  void OnLevelLoaded();
  void Restart();
  void ExitGame();
  void GoToGarden();

  void OnNotEnoughCoins();
  void OpenShop();

  bool buttonClicked = false;
};
