#include "engine/Routine.h"

#include <algorithm>

Routine::~Routine() {
  if (handle_ && handle_.done()) Routines::Finish(handle_);
}

std::shared_ptr<RoutineLife> Routine::Life() const {
  auto& life = handle_.promise().life_;
  if (!life) life = std::make_shared<RoutineLife>();
  if (handle_.done()) life->finished_ = true;
  return life;
}

void RoutineLife::Stop() {
  stopped_ = true;
  App::State<Routines>().DropEnded();
}

void Routine::promise_type::Suspend(Wait wait) {
  App::State<Routines>().waiting_.push_back({Handle::from_promise(*this), std::move(wait)});
}

bool Routine::promise_type::IsOver() const {
  const Component* owner = owner_.Get();
  return !owner || owner->RoutineNumber() != number_ || (life_ && life_->stopped_);
}

Routine::Handle Routines::Outermost(Routine::Handle routine) {
  while (routine.promise().caller_) routine = routine.promise().caller_;
  return routine;
}

void Routines::Finish(Routine::Handle outermost) {
  if (const std::exception_ptr& error = outermost.promise().error_) {
    try {
      std::rethrow_exception(error);
    } catch (...) {
      ReportException(outermost.promise().owner_.GetObject());
    }
  }
  outermost.destroy();
}

// Runs it, and then whoever has waited for its end.
void Routines::Resume(Routine::Handle routine) {
  for (;;) {
    routine.resume();
    if (!routine.done()) return;
    if (!routine.promise().caller_) return Finish(routine);
    routine = routine.promise().caller_;
  }
}

bool Routines::IsReady(const Wait& wait, bool endOfFrame) {
  if (endOfFrame) return wait.what == Wait::For::EndOfFrame;
  switch (wait.what) {
    case Wait::For::GameTime: return App::Current().now >= wait.until;
    case Wait::For::RealTime: return App::Current().realNow >= wait.until;
    case Wait::For::Condition: return wait.condition();
    case Wait::For::EndOfFrame: return false;
  }
  return false;
}

void Routines::Step() { ResumeReady(false); }
void Routines::StepEndOfFrame() { ResumeReady(true); }

void Routines::ResumeReady(bool endOfFrame) {
  // Routines that begin to wait meanwhile join at the end, for the next time.
  for (size_t i = 0, count = waiting_.size(); i < count; ++i) {
    const Routine::Handle routine = waiting_[i].routine;
    if (!routine) continue;

    Routine::Handle over;  // the outermost one of the chain that has lost its component
    for (auto link = routine; link; link = link.promise().caller_) {
      if (link.promise().IsOver()) over = link;
    }
    if (over) {
      waiting_[i].routine = nullptr;
      const Routine::Handle caller = over.promise().caller_;
      if (!caller) {
        over.destroy();
        continue;
      }
      over.promise().error_ = std::make_exception_ptr(
          MissingReference("The routine waited for has ended with its component"));
      Resume(caller);
      continue;
    }

    bool ready = false;
    const Wait wait = waiting_[i].wait;
    Guarded(*routine.promise().owner_, [&] { ready = IsReady(wait, endOfFrame); });
    if (!ready || !waiting_[i].routine) continue;
    waiting_[i].routine = nullptr;
    Resume(routine);
  }
  std::erase_if(waiting_, [](const Waiting& waiting) { return !waiting.routine; });
}

void Routines::DropEnded() {
  for (size_t i = 0; i < waiting_.size(); ++i) {
    if (!waiting_[i].routine) continue;
    const Routine::Handle outermost = Outermost(waiting_[i].routine);
    if (!outermost.promise().IsOver()) continue;
    waiting_[i].routine = nullptr;
    outermost.destroy();
  }
}

Routines::~Routines() {
  for (size_t i = 0; i < waiting_.size(); ++i) {
    if (waiting_[i].routine) Outermost(std::exchange(waiting_[i].routine, nullptr)).destroy();
  }
}
