#pragma once

#include <string>
#include <vector>

#include "screens/UIConnectedState.h"

class Slider;

struct LoadLevelStateParam : StartParameter {
  using StartParameter::StartParameter;

  std::string levelName;  // empty: the next one of the player's progress
  int levelNum = 0;
};

class LoadLevelStateConnector : public UIConnector {
  COMPONENT(LoadLevelStateConnector, UIConnector)

 public:
  Ref<Slider> progressBar;
};

// A hedge closes over the screen while a level and its scene are loaded; then the player walks
// through its gate into the level. One that can't be loaded leads back to the garden, with a word
// about it.
class LoadLevelState : public SolitaireState<LoadLevelStateConnector, LoadLevelStateParam> {
  COMPONENT(LoadLevelState, SolitaireState<LoadLevelStateConnector, LoadLevelStateParam>)

 public:
  // The player's next level.
  static void PlayNext();
  static void Play(const std::string& levelName, int levelNum);

 private:
  void Fill(LoadLevelStateConnector& ui) override;
  Routine LoadLevelCO();
  void OnLevelLoaded();
  void OnLevelMissing();
  Routine LoadSceneCO();

  std::vector<std::string> backgrounds;  // of the levels in turn, as long as no server names them
};
