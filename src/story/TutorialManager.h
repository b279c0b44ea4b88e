#pragma once

#include "framework/Manager.h"

// The tutorials. There are none yet, so all of them count as finished.
class TutorialManager : public Manager {
  COMPONENT(TutorialManager, Manager)

 public:
  void Init() override {}
  void EnableShowing() {}  // they may be shown again

  bool tutorialEnabled = false;
  bool areAllTutorialsFinished = true;
};
