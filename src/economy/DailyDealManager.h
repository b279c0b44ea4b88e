#pragma once

#include "framework/Manager.h"

// One of four cards a day brings a present. There is none yet.
class DailyDealManager : public Manager {
  COMPONENT(DailyDealManager, Manager)

 public:
  void Init() override {}
  void GetDailyDealData() {}  // asks whether today's is still waiting
};
