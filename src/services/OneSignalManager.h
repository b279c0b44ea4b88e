#pragma once

#include <string>

#include "framework/Manager.h"

// Push notifications. No service sends any yet: the log tells which ones it would send.
class OneSignalManager : public Manager {
  COMPONENT(OneSignalManager, Manager)

 public:
  void Init() override {}
  void OnInit() {}  // at the start of the game

  // Calls the player back when so many seconds have passed, or at a time of his day like "8:00AM".
  void ScheduleNotification(const std::string& templateId, int timeSeconds,
      const std::string& deleyedOption = "", const std::string& deliveryTimeOfDay = "");
};
