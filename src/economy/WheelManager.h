#pragma once

#include "framework/Manager.h"

// The wheel of fortune. Nobody can spin it yet.
class WheelManager : public Manager {
  COMPONENT(WheelManager, Manager)

 public:
  void Init() override {}
};
