#pragma once

#include "framework/Manager.h"

// Lets the bot play all levels of the model, to see whether they can be won. It can't yet.
class ModelValidationManager : public Manager {
  COMPONENT(ModelValidationManager, Manager)

 public:
  void Init() override {}
  void OnInit() {}  // at the start of the game
};
