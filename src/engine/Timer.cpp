#include "engine/Timer.h"

#include <algorithm>

#include "engine/App.h"

void Timer::Cancel() {
  if (const auto running = running_.lock()) *running = false;
}

bool Timer::IsRunning() const {
  const auto running = running_.lock();
  return running && *running;
}

Timer Timers::Start(double seconds, bool repeats, bool realTime, Action then) {
  const App& app = App::Current();
  Entry entry{std::make_shared<bool>(true), (realTime ? app.realNow : app.now) + seconds,
      repeats ? std::max(seconds, 1e-6) : 0, realTime, std::move(then)};
  Timer timer;
  timer.running_ = entry.running;
  entries_.push_back(std::move(entry));
  return timer;
}

void Timers::Step() {
  // Timers that start meanwhile join at the end, for the next step.
  for (size_t i = 0, count = entries_.size(); i < count; ++i) {
    const double clock = entries_[i].realTime ? App::Current().realNow : App::Current().now;
    while (*entries_[i].running && clock >= entries_[i].due) {
      if (entries_[i].interval > 0) {
        entries_[i].due += entries_[i].interval;
      } else {
        *entries_[i].running = false;
      }
      const Action then = entries_[i].then;  // the list may grow while it runs
      if (!then) *entries_[i].running = false;
      then();
    }
  }
  std::erase_if(entries_, [](const Entry& entry) { return !*entry.running || !entry.then; });
}

Timer After(double seconds, Action then) {
  return App::State<Timers>().Start(seconds, false, false, std::move(then));
}
Timer AfterReal(double seconds, Action then) {
  return App::State<Timers>().Start(seconds, false, true, std::move(then));
}
Timer Every(double seconds, Action then) {
  return App::State<Timers>().Start(seconds, true, false, std::move(then));
}
Timer EveryReal(double seconds, Action then) {
  return App::State<Timers>().Start(seconds, true, true, std::move(then));
}
