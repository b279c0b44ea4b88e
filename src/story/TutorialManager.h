#pragma once

#include "framework/Manager.h"

class InitialData;

// The tutorials. There are none yet, so all of them count as finished.
class TutorialManager : public Manager {
  COMPONENT(TutorialManager, Manager)

 public:
  void Init() override {}

  // ---- At the start of the game
  void OnInit() {}
  void ReceiveFinishedTutorials(InitialData&) {}

  bool isTutorialOpened = false;
};
