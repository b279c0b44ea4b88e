#include "game/LoseGameState.h"

#include "game/LoadLevelState.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "screens/StateMachineManager.h"

DESCRIBE(LoseGameState, PlayAgain, GoToGarden)

StartParameterPtr LoseGameState::Sample() {
  MinigameState::ShowEndedLevel();
  auto lost = std::make_shared<LoseGameStateParam>(UIStateCanvas::OverlayCanvas);
  lost->levelNum = 1, lost->coins = 60;
  return lost;
}

void LoseGameState::PlayAgain() {
  Leave(Do([this] { LoadLevelState::Play(startParam->levelName, startParam->levelNum); }));
}

void LoseGameState::GoToGarden() {
  Leave(Do([] {
    Manager::Get<MinigameManager>()->UnloadScene();
    Manager::Get<StateMachineManager>()->SetState("MainHubState");
  }));
}
