#include "engine/Timer.h"

#include <utility>

#include "engine/App.h"

struct RunningTimer {
  double due;  // on the App's clock of its kind
  double interval;
  bool repeats, realTime;
  Action then;  // none when the timer is over
};

void Timer::Cancel() {
  if (const auto running = running_.lock()) running->then = {};
}

bool Timer::IsRunning() const {
  const auto running = running_.lock();
  return running && running->then;
}

Timer Timers::Start(double seconds, bool repeats, bool realTime, Action then) {
  const App& app = App::Current();
  const double due = (realTime ? app.realNow : app.now) + seconds;
  Timer timer;
  timer.running_ = running_.emplace_back(
      std::make_shared<RunningTimer>(due, seconds, repeats, realTime, std::move(then)));
  return timer;
}

void Timers::Step() {
  // Timers that start meanwhile join at the end, for the next step.
  for (size_t i = 0, count = running_.size(); i < count; ++i) {
    const auto timer = running_[i];
    const double clock = timer->realTime ? App::Current().realNow : App::Current().now;
    while (timer->then && clock >= timer->due) {
      if (!timer->repeats) {
        std::exchange(timer->then, {})();
        break;
      }
      timer->due += timer->interval;
      timer->then();
      if (timer->interval <= 0) break;
    }
  }
  std::erase_if(running_, [](const auto& timer) { return !timer->then; });
}

void Timers::DropMissing() {
  for (size_t i = 0; i < running_.size(); ++i) {
    const auto timer = running_[i];
    if (!timer->then) timer->then = {};  // its owner has gone: so does what the call holds
  }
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
