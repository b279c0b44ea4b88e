#pragma once

#include "framework/Manager.h"

// Reports to the server what happens in the game. It reports nothing yet.
class SolitaireEventsSender : public Manager {
  COMPONENT(SolitaireEventsSender, Manager)

 public:
  void Init() override {}
  void OnPlayerInitialization() {}  // a new player has come this far
};
