#pragma once

#include <string>

#include "screens/State.h"

// What UpdateState tells: that there is a newer game, or what the player gets for having it.
struct UpdateStateParameter : StartParameter {
  using StartParameter::StartParameter;

  std::string rewards, amounts;  // separate lists of ids and numbers; empty: there is a newer game
};
