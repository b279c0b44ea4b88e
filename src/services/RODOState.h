#pragma once

#include "screens/UIConnectedState.h"

// What the law wants a player to have read before he plays for the first time. The game waits for
// it, and there is no way around.
class RODOState : public SolitaireState<> {
  COMPONENT(RODOState, SolitaireState<>)

  void Fill(UIConnector& ui) override;
  void Play();
};
