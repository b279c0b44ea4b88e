#pragma once

#include <memory>
#include <vector>

#include "engine/Timer.h"
#include "screens/UIConnectedState.h"

class Button;
class Text;
class Texture;
class TransformVariable;

class MainHubStateConnector : public UIConnector {
  COMPONENT(MainHubStateConnector, UIConnector)

 public:
  Ref<Button> playButton;
  Ref<TransformVariable> playButtonTranformVariable;  // popups that point at it find it there
  Ref<Text> playText, coinsText, starsText;
};

// The garden, from which the player goes everywhere. Popups that are parked for it open one after
// the other whenever it is on top.
class MainHubState : public SolitaireState<MainHubStateConnector> {
  COMPONENT(MainHubState, SolitaireState<MainHubStateConnector>)

 public:
  void UnfreezeState() override;
  void FinishState() override;
  void FetchPictures();  // those that the garden showed when it was left: the player comes back
  bool hideUiOnPause() const override { return false; }

 private:
  void Fill(MainHubStateConnector& ui) override;
  static void DrawLevelBackground(bool isDrawn);
  void SetStartGameState();
  void OpenSettings();
  void ShowNoMoreLevels();
  void ShowBalance();

  Timer coverTimer;
  std::vector<std::shared_ptr<Texture>> shown;
};
