#pragma once

#include "framework/Manager.h"

// The tutorials. There are none yet, so all of them count as finished.
class TutorialManager : public Manager {
  COMPONENT(TutorialManager, Manager)

 public:
  void Init() override {}
};
