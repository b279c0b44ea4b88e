#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <vector>

#include "engine/App.h"
#include "engine/Component.h"

// What takes time reads from top to bottom, as a member function of a component:
//
//   Routine Blanket::OpenCO() {
//     Get<Animator>().Trigger("Show");
//     co_await Seconds(1.5);
//     while (!landed) co_await NextFrame();
//   }
//
// Calling it starts it, up to its first wait. `co_await OpenCO();` goes on when it has ended, and
// receives what it throws. A routine ends with its component, and when its object is switched off.

struct Wait {
  enum class For { GameTime, RealTime, EndOfFrame, Condition };
  For what = For::GameTime;
  double until = 0;  // on the App's clock of that kind
  std::function<bool()> condition;

  bool await_ready() const { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> routine) {
    routine.promise().Suspend(std::move(*this));
  }
  void await_resume() const {}
};

inline Wait NextFrame() { return {}; }
inline Wait EndOfFrame() { return {Wait::For::EndOfFrame}; }
inline Wait Seconds(double seconds) {
  return {Wait::For::GameTime, App::Current().now + seconds};
}
inline Wait RealSeconds(double seconds) {
  return {Wait::For::RealTime, App::Current().realNow + seconds};
}
// Asked once a frame, from the next one on.
inline Wait Until(std::function<bool()> condition) {
  return {Wait::For::Condition, 0, std::move(condition)};
}

class RoutineLife;

class Routine {
 public:
  class promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  ~Routine();  // lets it run on by itself
  auto operator co_await() &&;

  // For who wants to stop it or ask for it later.
  std::shared_ptr<RoutineLife> Life() const;

 private:
  explicit Routine(Handle handle) : handle_(handle) {}
  Handle handle_;
};

class RoutineLife {
 public:
  void Stop();  // it never runs on, and what it holds is given back
  bool IsRunning() const { return !stopped_ && !finished_; }

 private:
  friend class Routine;
  friend class Routine::promise_type;
  bool stopped_ = false, finished_ = false;
};

class Routine::promise_type {
 public:
  template <class T, class... A>
  explicit promise_type(T& self, A&...) : owner_(self), number_(self.RoutineNumber()) {}
  ~promise_type() {
    if (life_) life_->finished_ = true;
  }

  Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
  std::suspend_never initial_suspend() { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { error_ = std::current_exception(); }
  void Suspend(Wait wait);

 private:
  friend class Routine;
  friend class Routines;
  friend struct RoutineAwaiter;

  bool IsOver() const;  // its component has gone, was switched off, or has stopped it

  Ref<Component> owner_;
  uint32_t number_;
  Handle caller_;  // it waits for this one
  std::exception_ptr error_;
  std::shared_ptr<RoutineLife> life_;
};

struct RoutineAwaiter {
  Routine::Handle routine;

  explicit RoutineAwaiter(Routine::Handle routine) : routine(routine) {}
  RoutineAwaiter(const RoutineAwaiter&) = delete;
  ~RoutineAwaiter() { routine.destroy(); }

  bool await_ready() const { return routine.done(); }
  void await_suspend(Routine::Handle caller) { routine.promise().caller_ = caller; }
  void await_resume() const {
    if (routine.promise().error_) std::rethrow_exception(routine.promise().error_);
  }
};

inline auto Routine::operator co_await() && {
  return RoutineAwaiter(std::exchange(handle_, {}));
}

// All routines of an App that wait, in the order in which they began to.
class Routines {
 public:
  ~Routines();
  void Step();
  void StepEndOfFrame();
  void DropEnded();  // what they hold is given back at once

 private:
  friend class Routine;
  friend class Routine::promise_type;

  struct Waiting {
    Routine::Handle routine;
    Wait wait;
  };

  void ResumeReady(bool endOfFrame);
  static bool IsReady(const Wait& wait, bool endOfFrame);
  static Routine::Handle Outermost(Routine::Handle routine);
  static void Resume(Routine::Handle routine);
  static void Finish(Routine::Handle outermost);

  std::vector<Waiting> waiting_;
};

template <class Owner, class... A>
struct std::coroutine_traits<Routine, Owner, A...> {
  static_assert(std::is_base_of_v<Component, std::remove_reference_t<Owner>>,
      "a routine is a member function of a component");
  static_assert(!(std::is_reference_v<A> || ...),
      "a routine takes its parameters by value: it outlives the call");
  using promise_type = Routine::promise_type;
};
