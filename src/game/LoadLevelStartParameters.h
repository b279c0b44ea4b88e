#pragma once

#include <functional>
#include <string>

#include "screens/State.h"

class LoadLevelState;

// What the loading screen can be opened with:
//
//   TheScreens().SetState<LoadLevelState>(
//       std::make_shared<LoadLevelDefaultStartParameter>("MainHub", "MainHubState"));
struct LoadLevelStateStartParameter : StartParameter {
  virtual void SetupLoadLevelState(LoadLevelState& state) = 0;
};

// Loads a scene, then opens a screen.
struct LoadLevelAndInitStateStartParameter : LoadLevelStateStartParameter {
  LoadLevelAndInitStateStartParameter(
      std::string sceneToLoadName, StateType stateType, StartParameterPtr parameter)
      : sceneToLoadName(std::move(sceneToLoadName)),
        stateType(std::move(stateType)),
        parameter(std::move(parameter)) {}
  void SetupLoadLevelState(LoadLevelState& state) override;

  std::string sceneToLoadName;
  StateType stateType;
  StartParameterPtr parameter;  // of the screen
};

struct LoadLevelDefaultStartParameter : LoadLevelAndInitStateStartParameter {
  LoadLevelDefaultStartParameter(std::string sceneToLoadName, StateType stateType)
      : LoadLevelAndInitStateStartParameter(
            std::move(sceneToLoadName), std::move(stateType), nullptr) {}
};

// Calls back when the scene is there, and opens the screen a moment later.
struct LoadLevelAndCallbackStartParameter : LoadLevelStateStartParameter {
  LoadLevelAndCallbackStartParameter(std::string sceneToLoadName, StateType stateType,
      Action onLoadAction, StartParameterPtr parameter)
      : sceneToLoadName(std::move(sceneToLoadName)),
        stateType(std::move(stateType)),
        onLoadAction(std::move(onLoadAction)),
        parameter(std::move(parameter)) {}
  void SetupLoadLevelState(LoadLevelState& state) override;

  std::string sceneToLoadName;
  StateType stateType;
  Action onLoadAction;
  StartParameterPtr parameter;
};

// The same without a scene: what the callback does is hidden by the hedge.
struct LoadLevelOnlyStateStartParameter : LoadLevelStateStartParameter {
  LoadLevelOnlyStateStartParameter(
      StateType stateType, Action onLoadAction, StartParameterPtr parameter)
      : stateType(std::move(stateType)),
        onLoadAction(std::move(onLoadAction)),
        parameter(std::move(parameter)) {}
  void SetupLoadLevelState(LoadLevelState& state) override;

  StateType stateType;
  Action onLoadAction;
  StartParameterPtr parameter;
};

// Whatever else takes time. It is up to onLoadAction to open a screen.
struct LoadLevelCustomStartParameter : LoadLevelStateStartParameter {
  LoadLevelCustomStartParameter(
      Action startLoading, std::function<bool()> isLoaded, Action onLoadAction)
      : startLoading(std::move(startLoading)),
        isLoaded(std::move(isLoaded)),
        onLoadAction(std::move(onLoadAction)) {}
  void SetupLoadLevelState(LoadLevelState& state) override;

  Action startLoading;
  std::function<bool()> isLoaded;
  Action onLoadAction;
};
