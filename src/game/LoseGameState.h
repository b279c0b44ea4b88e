#pragma once

#include <string>
#include <string_view>

#include "screens/UIConnectedState.h"

class Button;
class Text;

// Which level was lost, and what the player keeps.
struct LoseGameStateParam : StartParameter {
  using StartParameter::StartParameter;

  std::string levelName;
  int levelNum = 0;
  int coins = 0;
  int levelCost = 0;
};

class LoseGameStateConnector : public UIConnector {
  COMPONENT(LoseGameStateConnector, UIConnector)

 public:
  Ref<Text> titleText, descriptionText, againButtonText, gardenButtonText;
  Ref<Button> againButton, gardenButton;
};

class LoseGameState : public SolitaireState<LoseGameStateConnector> {
  COMPONENT(LoseGameState, SolitaireState<LoseGameStateConnector>)

 public:
  void StartState(StartParameterPtr startParameter) override;
  StartParameterPtr Sample() override;

 private:
  void PlayAgain();
  void GoToGarden();
  void Leave(std::string_view sound, Action then);

  std::shared_ptr<LoseGameStateParam> startParam;
  bool buttonClicked = false;
};
