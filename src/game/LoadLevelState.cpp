#include "game/LoadLevelState.h"

#include <algorithm>

#include "engine/Scenes.h"
#include "engine/Slider.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "levels/LevelGenerator.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "screens/CanvasManager.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"

DESCRIBE(LoadLevelStateConnector, progressBar)
DESCRIBE(LoadLevelState, backgrounds)

// Seconds until the hedge has closed over the former screen, and of the quickest bar.
constexpr double closingSeconds = 0.6;
constexpr double shortestSeconds = 0.7;

static void UseNextLevel(LoadLevelStateParam& parameter) {
  parameter.levelNum = Manager::Get<MinigameManager>()->GetLevelProgress() + 1;
  parameter.levelName = ModelManager::GetModule<LevelsModule>()->GetLevelNameAt(parameter.levelNum);
}

void LoadLevelState::PlayNext() {
  LoadLevelStateParam next;
  UseNextLevel(next);
  Play(next.levelName, next.levelNum);
}

void LoadLevelState::Play(const std::string& levelName, int levelNum) {
  auto parameter = std::make_shared<LoadLevelStateParam>(UIStateCanvas::OverlayCanvas);
  parameter->levelName = levelName;
  parameter->levelNum = levelNum;
  Manager::Get<StateMachineManager>()->SetState<LoadLevelState>(parameter);
}

void LoadLevelState::Fill(LoadLevelStateConnector&) {
  if (startParam->levelName.empty()) UseNextLevel(*startParam);
  Manager::Get<AudioManager>()->PlaySound("general_loading_bushes_appear");
  LevelGenerator::AssignLevelName(startParam->levelName);
  LoadLevelCO();
}

Routine LoadLevelState::LoadLevelCO() {
  co_await RealSeconds(closingSeconds);  // nobody sees what stutters behind the hedge
  LevelGenerator::LoadLevel(
      Do(&LoadLevelState::OnLevelLoaded), 0, Do(&LoadLevelState::OnLevelMissing));
}

void LoadLevelState::OnLevelLoaded() {
  std::string& background = Manager::Get<MinigameManager>()->levelBackgroundName;
  if (!backgrounds.empty()) {
    background = backgrounds[std::max(startParam->levelNum - 1, 0) % backgrounds.size()];
  }
  Manager::Get<CanvasManager>()->SetLevelBg(background);
  LoadSceneCO();
}

void LoadLevelState::OnLevelMissing() {
  Manager::Get<StateMachineManager>()->SetState("MainHubState");
  GenericPopupStateParameter::Builder("level.missing.title", "level.missing.description")
      .SetAcceptButton("ok")
      .SetCharacter(CharacterPosition::Left, 1)
      .Push();
}

Routine LoadLevelState::LoadSceneCO() {
  Scenes& scenes = App::State<Scenes>();
  if (scenes.IsLoaded("Gameplay")) Manager::Get<MinigameManager>()->UnloadScene();
  const std::shared_ptr<SceneLoad> load = scenes.LoadInBackground("Gameplay");
  const double start = App::Current().realNow;
  for (float shown = 0; shown < 1; co_await NextFrame()) {
    if (load->HasFailed()) {
      OnLevelMissing();
      co_return;
    }
    const double quickest = (App::Current().realNow - start) / shortestSeconds;
    shown = std::min(load->Progress(), static_cast<float>(quickest));
    connector()->progressBar->SetValue(shown);
  }
  Manager::Get<AudioManager>()->PlaySound("general_loading_bushes_disappear");
  auto level = std::make_shared<MinigameStateParam>();
  level->levelName = LevelGenerator::levelName();
  level->levelNum = startParam->levelNum;
  Manager::Get<StateMachineManager>()->SetState<MinigameState>(level);
}
