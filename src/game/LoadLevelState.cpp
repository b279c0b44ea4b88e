/*
 * Runs the loading screen: a fixed wait, then the loading, then the way into the next screen. Fill
 * lets the parameter choose startLoading, isLoaded and onLoaded, or falls back on loading a level;
 * UpdateState then calls them in that order and moves the bar. A level takes two steps, first its
 * data through LevelGenerator and then the Gameplay scene, and a failure of either ends in
 * OnLevelMissing.
 */
#include "game/LoadLevelState.h"

#include <algorithm>

#include "engine/Animator.h"
#include "engine/Scenes.h"
#include "engine/Slider.h"
#include "game/LoadLevelStartParameters.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "levels/LevelGenerator.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "screens/CanvasManager.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"

DESCRIBE(LoadLevelStateConnector, progressBar, OnHide)
DESCRIBE(LoadLevelState)

// The hedge closes, and the dog has time to be seen. Most of what the player waits is this, so most
// of the bar is, too.
constexpr double waitSeconds = 1.5;
constexpr float shareOfWait = 0.8f;

// ---- A level

void LoadLevelState::Play(const std::string& levelName, int levelNum) {
  auto level = std::make_shared<MinigameStateParam>();
  level->canvas = UIStateCanvas::OverlayCanvas;
  level->levelName = levelName;
  level->levelNum = levelNum;
  TheScreens().SetState<LoadLevelState>(level);
}

void LoadLevelState::PlayNext() {
  // The progress is the number of levels done, so with 6 done this is level 7.
  const int next = TheLevel().GetLevelProgress() + 1;
  Play(ModelManager::GetModule<LevelsModule>()->GetLevelNameAt(next), next);
}

void LoadLevelState::InitDefaultBehaviour() {
  // The same parameter is later handed on to MinigameState. Without one, the next level is taken
  // and its name left empty.
  auto level = std::dynamic_pointer_cast<MinigameStateParam>(startParam);
  if (!level) {
    level = std::make_shared<MinigameStateParam>();
    level->levelNum = TheLevel().GetLevelProgress() + 1;
    startParam = level;
  }
  startLoading = Do(&LoadLevelState::LoadGameplay);
  onLoaded = Do([level] {
    // The loading screen used the overlay canvas, the level itself goes on the normal one. The
    // name comes from the generator, as the parameter's may have been empty.
    level->canvas = UIStateCanvas::Canvas;
    level->levelName = LevelGenerator::levelName();
    TheScreens().SetState<MinigameState>(level);
  });
}

void LoadLevelState::LoadGameplay() {
  // The cast holds because InitDefaultBehaviour, which alone sets this action, has made sure of
  // the parameter's type.
  LevelGenerator::AssignLevelName(static_cast<MinigameStateParam&>(*startParam).levelName);
  LevelGenerator::LoadLevel(
      Do(&LoadLevelState::OnLevelLoaded), 0, Do(&LoadLevelState::OnLevelMissing));
}

void LoadLevelState::OnLevelLoaded() {
  Manager::Get<CanvasManager>()->SetLevelBg(TheLevel().levelBackgroundName);
  if (auto* next = TheScreens().GetStateInstance<MinigameState>()) next->FetchPictures();
  LoadScene("Gameplay");
}

void LoadLevelState::OnLevelMissing() {
  TheScreens().SetState("MainHubState");
  GenericPopupStateParameter::Builder("level.missing.title", "level.missing.description")
      .SetAcceptButton("ok")
      .SetCharacter(CharacterPosition::Left, 1)
      .Push();
}

// ---- Whatever is loaded

void LoadLevelState::Fill(LoadLevelStateConnector&) {
  // Nothing of an earlier loading may remain: an old isLoaded would end the new one at once.
  startLoading = onLoaded = {};
  isLoaded = nullptr;
  scene = nullptr;
  if (auto own = std::dynamic_pointer_cast<LoadLevelStateStartParameter>(startParam)) {
    own->SetupLoadLevelState(*this);
  } else {
    InitDefaultBehaviour();
  }
  waitingToLoad = true;
  // When instant, loading still starts in a later frame, as the time has to be past this one.
  loadIn = App::Current().realNow + (App::Current().instant ? 0 : waitSeconds);
}

void LoadLevelState::LoadScene(const std::string& name) {
  Scenes& scenes = App::State<Scenes>();
  // A scene that is already there is unloaded first, so it starts afresh.
  if (scenes.IsLoaded(name)) {
    name == "Gameplay" ? TheLevel().UnloadScene() : scenes.Unload(name);
  }
  scene = scenes.LoadInBackground(name);
  // Holds the load itself, so it doesn't depend on what the member points to later.
  isLoaded = [load = scene] { return load->IsActivated(); };
}

void LoadLevelState::LoadStateAfter(
    const StateType& stateType, const StartParameterPtr& parameter) {
  onLoaded = Do([stateType, parameter] { TheScreens().SetState(stateType, parameter); });
}

void LoadLevelState::LoadStateAfterTest(
    const StateType& stateType, const StartParameterPtr& parameter) {
  LoadStateAfter(stateType, parameter);
  // Takes back the action that LoadStateAfter has just set and gives it to the connector, which
  // runs it at the end of its clip.
  connector()->HideAction = std::exchange(onLoaded, {});
}

void LoadLevelState::UpdateState() {
  SolitaireState::UpdateState();
  if (waitingToLoad && App::Current().realNow > loadIn) {
    waitingToLoad = false;
    startLoading();
  }
  connector()->progressBar->SetValue(Progress());

  if (scene && scene->HasFailed()) {
    // Forgotten first, so that the failure is reported once.
    scene = nullptr;
    OnLevelMissing();
  } else if (isLoaded && isLoaded()) {
    // Cleared before the call, so onLoaded runs once and not in each frame that follows.
    isLoaded = nullptr;
    onLoaded();
    connector()->Get<Animator>().Trigger("Loaded");
  }
}

// After half of the wait the bar is at 0.4; with the scene half loaded it is at 0.9. While there
// is no scene yet, it rests at 0.8.
float LoadLevelState::Progress() const {
  if (waitingToLoad) {
    const double left = std::max(loadIn - App::Current().realNow, 0.0);
    return shareOfWait * static_cast<float>(1 - left / waitSeconds);
  }
  return shareOfWait + (1 - shareOfWait) * (scene ? scene->Progress() : 0);
}
