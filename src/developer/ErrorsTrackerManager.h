#pragma once

#include <atomic>

#include "engine/Log.h"
#include "framework/Manager.h"

// Counts what goes wrong, on whichever thread. Nobody collects such numbers yet.
class ErrorsTrackerManager : public Manager {
  COMPONENT(ErrorsTrackerManager, Manager)

 public:
  void Init() override;
  int ErrorsPendingToBeTracked() const { return errorsPendingToBeTracked; }

 private:
  void Update() override;
  void Track();

  std::atomic<int> errorsPendingToBeTracked = 0;
  double lastTrackTime = 0;  // real time
  Logger::Subscription listening;
};
