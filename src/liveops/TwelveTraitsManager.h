#pragma once

#include "framework/Manager.h"

// A personality survey on the web, which pays its player. It isn't offered yet.
class TwelveTraitsManager : public Manager {
  COMPONENT(TwelveTraitsManager, Manager)

 public:
  void Init() override {}

  // A link that opened the game may leave here what has to wait until the player's data are there.
  void OnInitialized() { Initialized(); }
  Action Initialized;
};
