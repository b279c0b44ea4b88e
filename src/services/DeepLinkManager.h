#pragma once

#include "framework/Manager.h"

// Links that open the game at a certain place. There are none yet.
class DeepLinkManager : public Manager {
  COMPONENT(DeepLinkManager, Manager)

 public:
  void Init() override {}
  void ProcessDeeplink() {}  // the one that has opened the game
};
