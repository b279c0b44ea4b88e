#pragma once

#include "mechanics/Reward.h"
#include "screens/State.h"

enum class UpdateWindowType { GAME_UPDATE, UPDATE_REWARDS };

// What UpdateState tells: that there is a newer game, or what the player gets for having it.
struct UpdateStateParameter : StartParameter {
  UpdateStateParameter() : StartParameter(UIStateCanvas::Canvas, true) {}

  UpdateWindowType type = UpdateWindowType::GAME_UPDATE;
  Present present;  // for who has updated
};
