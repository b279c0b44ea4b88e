#pragma once

#include "framework/Manager.h"

// Questions that the server wants to ask the player. There are none yet.
class SurveyManager : public Manager {
  COMPONENT(SurveyManager, Manager)

 public:
  void Init() override {}
};
