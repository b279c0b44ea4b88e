#pragma once

#include "framework/Manager.h"

class InitialData;

// The offers that the player can buy. There are none yet.
class OfferpackManager : public Manager {
  COMPONENT(OfferpackManager, Manager)

 public:
  void Init() override {}
  void SetNewOfferpack(InitialData&) {}  // at the start of the game
  void TryOpenOfferpackWindow() {}       // each frame in the garden
};
