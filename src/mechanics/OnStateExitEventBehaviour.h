#pragma once

#include <string>
#include <vector>

#include "engine/Animator.h"

// Tells whoever wants to know that an animator has left the state on which this hangs.
class OnStateExitEventBehaviour : public StateBehaviour {
  COMPONENT(OnStateExitEventBehaviour, StateBehaviour)

 public:
  static int HashOf(std::string_view stateName);
  void OnStateExit(Animator& animator, const StateInfo& state, int layer) override;

  std::vector<Callback<int>> onStateExitEvent;  // each receives the hash of the state's name
  std::string behaviourName;                    // for people
};
