/*
 * Takes the player from a level's name to the running level in two steps: first LevelGenerator
 * loads the level's data, then a routine loads the "Gameplay" scene while the bar follows it.
 * Failure in either step ends in OnLevelMissing. Success hides this screen and passes name and
 * number on to MinigameState.
 */
#include "screens/LoadLevelState.h"

#include "engine/Image.h"
#include "engine/Scenes.h"
#include "framework/StateMachineManager.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "levels/LevelGenerator.h"
#include "net/LevelsModule.h"
#include "net/ModelManager.h"
#include "screens/GenericPopupState.h"
#include "screens/MainHubState.h"

DESCRIBE(LoadLevelStateConnector, progressBar)
DESCRIBE(LoadLevelState)

void LoadLevelState::PlayNext() {
  // Progress 4 asks for the name at 5 and passes 5 on as the level's number.
  const int progress = Manager::Get<MinigameManager>()->GetLevelProgress();
  Play(ModelManager::GetModule<LevelsModule>()->GetLevelNameAt(progress + 1), progress + 1);
}

void LoadLevelState::Play(const std::string& levelName, int levelNum) {
  auto parameter = std::make_shared<LoadLevelStateParam>(UIStateCanvas::OverlayCanvas);
  parameter->levelName = levelName;
  parameter->levelNum = levelNum;
  Manager::Get<StateMachineManager>()->SetState<LoadLevelState>(parameter);
}

void LoadLevelState::StartState(StartParameterPtr startParameter) {
  SolitaireState::StartState(startParameter);
  startParam = std::dynamic_pointer_cast<LoadLevelStateParam>(startParameter);
  connector()->progressBar->fill = 0;
  // The name has to be set first, since LoadLevel isn't given one.
  LevelGenerator::AssignLevelName(startParam->levelName);
  LevelGenerator::LoadLevel(
      Do(&LoadLevelState::OnLevelLoaded), 0, Do(&LoadLevelState::OnLevelMissing));
}

void LoadLevelState::OnLevelMissing() {
  auto popup = std::make_shared<GenericPopupStateParameter>(UIStateCanvas::OverlayCanvas);
  popup->titleKey = "level.missing.title";
  popup->descriptionKey = "level.missing.description";
  popup->acceptButtonKey = "ok";
  popup->onAccept = Do([] { Manager::Get<StateMachineManager>()->PopState(); });
  StateMachineManager& screens = *Manager::Get<StateMachineManager>();
  // The hub is set before the popup is pushed, so that popping the popup leaves the player there.
  screens.SetState<MainHubState>();
  screens.PushState<GenericPopupState>(popup);
}

Routine LoadLevelState::LoadSceneCO() {
  Scenes& scenes = App::State<Scenes>();
  // A scene left from an earlier level goes before its successor is loaded under the same name.
  if (scenes.IsLoaded("Gameplay")) Manager::Get<MinigameManager>()->UnloadScene();
  const std::shared_ptr<SceneLoad> load = scenes.LoadInBackground("Gameplay");
  while (!load->IsActivated()) {
    if (load->HasFailed()) {
      OnLevelMissing();
      co_return;
    }
    connector()->progressBar->fill = load->Progress();
    co_await NextFrame();
  }
  auto level = std::make_shared<MinigameStateParam>();
  level->levelName = LevelGenerator::levelName();
  level->levelNum = startParam->levelNum;
  // The lambda holds its own share of the parameter, which therefore lives until the hiding is
  // over.
  Hide(Do([level] { Manager::Get<StateMachineManager>()->SetState<MinigameState>(level); }));
}
