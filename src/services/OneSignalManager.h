#pragma once

#include "framework/Manager.h"

// Push notifications. No service sends any yet.
class OneSignalManager : public Manager {
  COMPONENT(OneSignalManager, Manager)

 public:
  void Init() override {}
  void OnInit() {}  // at the start of the game
};
