#pragma once

#include <string>

#include "framework/UIConnectedState.h"

class Image;

struct LoadLevelStateParam : StartParameter {
  using StartParameter::StartParameter;

  std::string levelName;  // empty: the next one of the player's progress
  int levelNum = 0;
};

class LoadLevelStateConnector : public UIConnector {
  COMPONENT(LoadLevelStateConnector, UIConnector)

 public:
  Ref<Image> progressBar;
};

// Covers the screen while a level and its scene are loaded, and hands over to the level. A level
// that can't be loaded leads back to the garden, with a word about it.
class LoadLevelState : public SolitaireState<LoadLevelStateConnector> {
  COMPONENT(LoadLevelState, SolitaireState<LoadLevelStateConnector>)

 public:
  // The player's next level.
  static void PlayNext();
  static void Play(const std::string& levelName, int levelNum);

  void StartState(StartParameterPtr startParameter) override;

 private:
  void OnLevelLoaded() { LoadSceneCO(); }
  void OnLevelMissing();
  Routine LoadSceneCO();

  std::shared_ptr<LoadLevelStateParam> startParam;
};
