#pragma once

#include <string>

#include "framework/Manager.h"

// Reports to the server what happens in the game. So far that is how players begin.
class SolitaireEventsSender : public Manager {
  COMPONENT(SolitaireEventsSender, Manager)

 public:
  void Init() override {}
  // A step of a new player's way into the game. Each is reported once, and soon none any more.
  void SendStartupFunnelEvent(const std::string& step);

  void OnPlayerInitialization() {}  // a new player has come this far
};
