#pragma once

#include "framework/Manager.h"

// Where the player is. The server is told these names.
enum class GameMode { Shop, Minigame, MainHub, Dialogue };
NAMES(GameMode, Shop, Minigame, MainHub, Dialogue)

class StatsManager : public Manager {
  COMPONENT(StatsManager, Manager)

 public:
  void Init() override {}
  void SetCurrentMode(GameMode mode) { currentMode = mode; }

  GameMode currentMode = GameMode::MainHub;
};
