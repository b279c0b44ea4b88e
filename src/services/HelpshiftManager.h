#pragma once

#include "framework/Manager.h"

class InitialData;

// The support desk. There is none that answers inside the game, so players write a letter.
class HelpshiftManager : public Manager {
  COMPONENT(HelpshiftManager, Manager)

 public:
  void Init() override {}

  // ---- At the start of the game
  void SetPayer(InitialData& data);
  void OnInitilized() { Initilized(); }

  void ShowFAQs();

  // A link that opened the game may leave here what has to wait until the player's data are there.
  Action Initilized;
  bool isPayer = false;  // the player has bought something
};
