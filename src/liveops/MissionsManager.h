#pragma once

#include "framework/Manager.h"

// What the player is asked to do for a reward. There is nothing yet.
class MissionsManager : public Manager {
  COMPONENT(MissionsManager, Manager)

 public:
  void Init() override {}

  bool showMissionPanel() const { return false; }
};
