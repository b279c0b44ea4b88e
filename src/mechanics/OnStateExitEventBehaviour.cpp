/*
 * Hands a state's exit on to the registered handlers as a hash of the state's name.
 */
#include "mechanics/OnStateExitEventBehaviour.h"

DESCRIBE(OnStateExitEventBehaviour, behaviourName)

int OnStateExitEventBehaviour::HashOf(std::string_view stateName) {
  return static_cast<int>(std::hash<std::string_view>()(stateName));
}

void OnStateExitEventBehaviour::OnStateExit(Animator&, const StateInfo& state, int) {
  // A copy is walked, so a handler may change the list.
  for (const Callback<int>& handler : std::vector(onStateExitEvent)) handler(HashOf(state.name));
}
