/*
 * Each parameter fills in the loading screen's actions: what starts the loading, and what follows
 * it. The screen clears them in its Fill before it calls these setups.
 */
#include "game/LoadLevelStartParameters.h"

#include "game/LoadLevelState.h"

void LoadLevelAndInitStateStartParameter::SetupLoadLevelState(LoadLevelState& state) {
  state.startLoading = state.Do([&state, scene = sceneToLoadName] { state.LoadScene(scene); });
  state.LoadStateAfter(stateType, parameter);
}

void LoadLevelAndCallbackStartParameter::SetupLoadLevelState(LoadLevelState& state) {
  state.startLoading = state.Do([&state, scene = sceneToLoadName] { state.LoadScene(scene); });
  // Must come before onLoaded is set, since it moves that action to the connector and leaves it
  // empty.
  state.LoadStateAfterTest(stateType, parameter);
  state.onLoaded = onLoadAction;
}

void LoadLevelOnlyStateStartParameter::SetupLoadLevelState(LoadLevelState& state) {
  // Set only once loading starts; set right here, it would end the loading before the hedge has
  // closed.
  state.startLoading = state.Do([&state] { state.isLoaded = [] { return true; }; });
  state.LoadStateAfterTest(stateType, parameter);
  state.onLoaded = onLoadAction;
}

void LoadLevelCustomStartParameter::SetupLoadLevelState(LoadLevelState& state) {
  state.startLoading = startLoading;
  state.isLoaded = isLoaded;
  state.onLoaded = onLoadAction;
}
