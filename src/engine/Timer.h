#pragma once

#include <memory>
#include <vector>

#include "engine/Action.h"

struct RunningTimer;

// Calls something later, once or again and again. The call belongs to its owner and ends with it;
// who may want to cancel it earlier keeps the Timer.
class Timer {
 public:
  void Cancel();
  bool IsRunning() const;

 private:
  friend class Timers;
  std::weak_ptr<RunningTimer> running_;
};

Timer After(double seconds, Action then);
Timer AfterReal(double seconds, Action then);  // also while game time stands still
Timer Every(double seconds, Action then);      // for the first time after that; 0: each frame

// All timers of an App, in the order in which they began.
class Timers {
 public:
  Timer Start(double seconds, bool repeats, bool realTime, Action then);
  void Step();
  void DropMissing();  // objects have gone: their timers let go at once

 private:
  std::vector<std::shared_ptr<RunningTimer>> running_;
};
