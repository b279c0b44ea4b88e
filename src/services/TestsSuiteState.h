#pragma once

#include "screens/State.h"

// The developers' test suite. It opens and closes; its tabs are still to come.
class TestsSuiteState : public State {
  COMPONENT(TestsSuiteState, State)

 public:
  void StartState(StartParameterPtr) override {}
  void UpdateState() override {}
  void FreezeState() override {}
  void UnfreezeState() override {}
  void FinishState() override {}
};
