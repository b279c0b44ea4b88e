#pragma once

#include <map>

#include "net/StatsManager.h"

// How many pictures a second the player sees, once a minute for the place where he is then. Those
// of other places wait for their own report.
class FPSStatReporter : public StatReporter {
 public:
  explicit FPSStatReporter(const StatsManager& manager) : manager(manager) {}

  std::unique_ptr<Stat> GetStat() override;
  bool UpdateAndCheck() override;

 private:
  static constexpr float REPORT_TIME = 60;  // seconds

  struct Pictures {
    float seconds = 0;
    float count = 0;
  };

  const StatsManager& manager;
  float time = 0;                         // seconds since the last report
  std::map<GameMode, Pictures> pictures;  // since that of their own place
};
