#pragma once

#include <memory>
#include <vector>

#include "engine/Timer.h"
#include "hub/MainHubStateConnector.h"
#include "player/CurrencyManager.h"
#include "screens/UIConnectedState.h"

class GameEvent;
class Texture;

struct MainHubStateParam : StartParameter {
  MainHubStateParam() : StartParameter(UIStateCanvas::GardenCanvas, true) {}

  const char* stateToPush = nullptr;  // a screen that takes the garden's place at once
  StartParameterPtr param;            // for that screen
};

// The garden, from which the player goes everywhere. Popups that are parked for it open one after
// the other whenever it is on top; so do those of its own buttons.
class MainHubState : public SolitaireState<MainHubStateConnector, MainHubStateParam>,
                     public ICurrencyDisplayer,
                     public IClosableUIState {
  COMPONENT(MainHubState, SolitaireState<MainHubStateConnector, MainHubStateParam>)

 public:
  void UpdateState() override;
  void FreezeState() override;
  void UnfreezeState() override;
  void FinishState() override;
  void FetchPictures() override;             // those that the garden showed when it was left
  void CloseStateOnSystemButton() override;  // asks whether to leave the game
  bool hideUiOnPause() const override { return false; }

  void AnimateDisplayer(int coinsAmount, bool showValue) override;
  void SetDisplayer(int coinsAmount) override;

 private:
  void Fill(MainHubStateConnector& ui) override;
  void ShowHealthNotice();
  static void DrawLevelBackground(bool isDrawn);

  // ---- What its buttons do
  void SetStartGameState();
  void OpenNotebook();
  void OpenSettings();
  void EnableWateringButton();  // asked for by its tutorial
  void Water();
  void OpenShop();
  void OpenPremiumWheel(bool isAllTimeWheel);  // for layouts with a button of its own

  void Park(void (MainHubState::*open)());  // until the garden is on top and nothing else opens
  void PushStartGameState();
  void PushNotebook();
  void PushSettings();
  void ShowNoMoreLevels();
  void OpenExitPopup();
  void PushRateUs();

  float currenyChangeAnimationTime = 1;  // seconds
  float offerDelay = 0;                  // so many seconds the garden is on top before offers open
  float secondsOnTop = 0;
  Ref<GameEvent> mainHubOpenedEvent;
  Timer coverTimer;
  std::vector<std::shared_ptr<Texture>> shown;
  bool hasReturned = false;  // the player, from a popup: the next one may open
};
