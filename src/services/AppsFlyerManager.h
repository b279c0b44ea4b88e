#pragma once

#include "framework/Manager.h"

// Tells a service how the player has found the game. There is none yet.
class AppsFlyerManager : public Manager {
  COMPONENT(AppsFlyerManager, Manager)

 public:
  void Init() override {}
  void OnInit() {}  // at the start of the game
};
