#pragma once

#include <string>

#include "engine/Hold.h"
#include "screens/State.h"

enum class UpdateWindowType { GAME_UPDATE, UPDATE_REWARDS };

// What UpdateState tells: that there is a newer game, or what the player gets for having it.
struct UpdateStateParameter : StartParameter {
  UpdateStateParameter() : StartParameter(UIStateCanvas::Canvas, true) {}

  UpdateWindowType type = UpdateWindowType::GAME_UPDATE;
  std::string rewards, amounts;  // "CURRENCY@UNDO" and "500@2"
  Hold present;                  // until the player has them: see CurrencyManager
};
