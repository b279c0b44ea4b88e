#pragma once

#include <string>

#include "screens/UIConnectedState.h"

// Which level was lost, and what the player keeps.
struct LoseGameStateParam : StartParameter {
  using StartParameter::StartParameter;

  std::string levelName;
  int levelNum = 0;
  int coins = 0;
  int levelCost = 0;
};

class LoseGameState : public SolitaireState<UIConnector, LoseGameStateParam> {
  COMPONENT(LoseGameState, SolitaireState<UIConnector, LoseGameStateParam>)

 public:
  StartParameterPtr Sample() override;

 private:
  void PlayAgain();
  void GoToGarden();
};
