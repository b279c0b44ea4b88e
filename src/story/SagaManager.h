#pragma once

#include <vector>

#include "framework/Manager.h"
#include "protocol/MessageTypes.h"

class InitialData;

// The map of all levels, with the stars that the player has won on each. There is none yet: he
// always plays the newest level.
class SagaManager : public Manager {
  COMPONENT(SagaManager, Manager)

 public:
  void Init() override {}

  // ---- At the start of the game
  void AssignWheelLevels(InitialData& data);
  void AskForSaga();  // the stars of all levels

  bool IsSagaAvailable() const { return false; }
  bool IsOnTopOfSaga() const { return true; }  // he plays the newest level

  std::vector<int> levelStars;   // of the levels that the player has won, from the first on
  std::vector<int> wheelLevels;  // before which the map has a wheel of fortune, each once

 private:
  void GetSaga(const messages::GetLevelsGradingResponse& answer);
};
