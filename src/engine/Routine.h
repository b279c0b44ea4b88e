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
// receives what it throws. Two at once:
//
//   Routine flight = FlyCO(), fade = FadeCO();
//   co_await flight;
//   co_await fade;
//
// A routine ends with its component, and when its object is switched off. While the bot plays, its
// pauses take no time: it runs on inside the call.

// What a routine waits for. But for the end of the frame, it comes in a later frame.
struct Wait {
  enum class For { GameTime, RealTime, EndOfFrame, Condition };
  For what = For::GameTime;
  double until = 0;  // on the App's clock of that kind
  std::function<bool()> condition;
  std::exception_ptr error;  // thrown by the condition
  int since = 0;             // the frame in which it began
  bool isPause = false;      // for game time alone: none passes while the bot plays

  bool await_ready() const { return false; }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> routine) {  // false: it goes on at once
    if (isPause && routine.promise().SkipsPause()) return false;
    routine.promise().Suspend(*this);
    return true;
  }
  void await_resume() const {
    if (error) std::rethrow_exception(error);
  }
};

inline Wait NextFrame() { return {}; }
inline Wait EndOfFrame() { return {Wait::For::EndOfFrame}; }
inline Wait Seconds(double seconds) {
  return {.until = App::Current().now + seconds, .isPause = true};
}
inline Wait RealSeconds(double seconds) {
  return {Wait::For::RealTime, App::Current().realNow + seconds};
}
// Asked once a frame. The routine receives what the condition throws.
inline Wait Until(std::function<bool()> condition) {
  return {Wait::For::Condition, 0, std::move(condition)};
}

class RoutineLife;

class Routine {
 public:
  class promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  Routine(Routine&& other) noexcept : Routine(std::exchange(other.handle_, {})) {}
  ~Routine();  // lets it run on by itself
  auto operator co_await();

  // For who wants to stop it or ask for it later.
  std::shared_ptr<RoutineLife> Life() const;

 private:
  explicit Routine(Handle handle);
  Handle Release();

  Handle handle_;  // none once it has ended with its component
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
  explicit promise_type(T& self, A&...) : promise_type(static_cast<Component&>(self)) {}
  ~promise_type() {
    if (life_) life_->finished_ = true;
    if (keeper_) keeper_->handle_ = {};
  }

  Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
  std::suspend_never initial_suspend() { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { error_ = std::current_exception(); }
  bool SkipsPause();
  void Suspend(Wait& wait);

 private:
  friend class Routine;
  friend class Routines;
  friend struct RoutineAwaiter;

  explicit promise_type(Component& owner);
  bool IsOver() const;  // its component has gone, was switched off, or has stopped it

  Ref<Component> owner_;
  uint32_t number_;
  int skippedPauses_ = 0;
  Handle caller_;              // it waits for this one
  Routine* keeper_ = nullptr;  // who may still wait for this one
  std::exception_ptr error_;
  std::shared_ptr<RoutineLife> life_;
};

struct RoutineAwaiter {
  Routine::Handle routine;  // none when it has already ended with its component

  explicit RoutineAwaiter(Routine::Handle routine) : routine(routine) {}
  RoutineAwaiter(const RoutineAwaiter&) = delete;
  ~RoutineAwaiter() {
    if (routine) routine.destroy();
  }

  bool await_ready() const { return !routine || routine.done(); }
  void await_suspend(Routine::Handle caller) { routine.promise().caller_ = caller; }
  void await_resume() const;
};

inline auto Routine::operator co_await() { return RoutineAwaiter(Release()); }

// All routines of an App that wait, in the order in which they began to.
class Routines {
 public:
  ~Routines();
  void Step();
  void StepEndOfFrame();
  void End(Component& owner);  // all of its routines are over
  void DropEnded();            // what they hold is given back at once

 private:
  friend class Routine;
  friend class Routine::promise_type;
  friend class RoutineLife;

  struct Waiting {
    Routine::Handle routine;
    Wait* wait;  // it lies in the routine
  };

  static void Note(Component& owner);
  void ResumeReady(bool endOfFrame);
  bool IsReady(size_t index, bool endOfFrame);
  bool EndIfOver(size_t index);
  static Routine::Handle Outermost(Routine::Handle routine);
  static void Resume(Routine::Handle routine);
  static void Finish(Routine::Handle outermost);

  std::vector<Waiting> waiting_;
  bool haveEnded_ = false;  // some of them, since DropEnded
};

template <class Owner, class... A>
struct std::coroutine_traits<Routine, Owner, A...> {
  static_assert(std::is_base_of_v<Component, std::remove_reference_t<Owner>>,
      "a routine is a member function of a component");
  static_assert(!(std::is_reference_v<A> || ...),
      "a routine takes its parameters by value: it outlives the call");
  using promise_type = Routine::promise_type;
};
