#pragma once

#include "framework/Manager.h"

class InitialData;

// The support desk. Nobody answers there yet.
class HelpshiftManager : public Manager {
  COMPONENT(HelpshiftManager, Manager)

 public:
  void Init() override {}

  // ---- At the start of the game
  void SetPayer(InitialData& data);
  void OnInitilized() { Initilized(); }

  // A link that opened the game may leave here what has to wait until the player's data are there.
  Action Initilized;
  bool isPayer = false;  // the player has bought something
};
