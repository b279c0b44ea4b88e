#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "screens/UIConnectedState.h"

class SceneLoad;
class Slider;

class LoadLevelStateConnector : public UIConnector {
  COMPONENT(LoadLevelStateConnector, UIConnector)

 public:
  // The layout's clip "Loaded" calls it at its end. Then the next screen may open.
  void OnHide() { std::exchange(HideAction, {})(); }

  Ref<Slider> progressBar;
  Action HideAction;
};

// The hedge that closes over the screen while something is loaded, a level as a rule; then the
// player walks through its gate into what comes next. What is loaded, and what comes next, is up to
// its parameter: game/LoadLevelStartParameters.h has some. Opened with a MinigameStateParam, or
// with nothing, it loads and starts that level; one that can't be loaded leads back to the garden,
// with a word about it.
class LoadLevelState : public SolitaireState<LoadLevelStateConnector> {
  COMPONENT(LoadLevelState, SolitaireState<LoadLevelStateConnector>)

 public:
  static void Play(const std::string& levelName, int levelNum);
  static void PlayNext();  // the player's next level

  void UpdateState() override;

  // ---- For its parameters
  Action startLoading;             // once the hedge has closed
  std::function<bool()> isLoaded;  // asked each frame from then on; none: not yet
  Action onLoaded;                 // once

  void LoadScene(const std::string& name);  // starts it, and is loaded when it is there
  void LoadStateAfter(const StateType& stateType, const StartParameterPtr& parameter);
  // The same when the layout has shown that all is loaded, so onLoaded is free for other things.
  void LoadStateAfterTest(const StateType& stateType, const StartParameterPtr& parameter);

 private:
  void Fill(LoadLevelStateConnector& ui) override;
  void InitDefaultBehaviour();
  void LoadGameplay();
  void OnLevelLoaded();
  void OnLevelMissing();
  float Progress() const;

  std::shared_ptr<SceneLoad> scene;      // that is loaded now
  double loadIn = 0;                     // real time of the App
  bool waitingToLoad = false;
};
