#pragma once

#include "screens/UIConnectedState.h"

// The server will not serve this version much longer. Both its buttons close it.
class GameNoLongerSupportedState : public SolitaireState<> {
  COMPONENT(GameNoLongerSupportedState, SolitaireState<>)
};
