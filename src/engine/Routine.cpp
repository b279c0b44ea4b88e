/*
 * Runs the coroutines of components. One that reaches a wait is entered in the App's list with a
 * pointer to that wait, and the two steps of a frame resume those whose wait is over. A routine
 * that awaits another owns its frame through the awaiter, so destroying the outermost of a chain
 * frees the inner ones too. Ending works in two stages: a component's number is raised, which
 * makes its older routines count as over, and their frames are destroyed later, when it's their
 * turn in the list.
 */
#include "engine/Routine.h"

#include <algorithm>

static constexpr const char* endedWithComponent =
    "The routine waited for has ended with its component";

Routine::Routine(Handle handle) : handle_(handle) {
  // The way back lets the promise empty this handle when its frame is destroyed. Moving a Routine
  // passes through here too, so it points to the new place.
  if (handle_) handle_.promise().keeper_ = this;
}

Routine::Handle Routine::Release() {
  if (handle_) handle_.promise().keeper_ = nullptr;
  return std::exchange(handle_, {});
}

Routine::~Routine() {
  // Released first, as Finish leaves alone what still has a keeper. A routine that isn't done runs
  // on without one.
  const Handle routine = Release();
  if (routine && routine.done()) Routines::Finish(routine);
}

void RoutineAwaiter::await_resume() const {
  if (!routine) throw MissingReference(endedWithComponent);
  if (routine.promise().error_) std::rethrow_exception(routine.promise().error_);
}

std::shared_ptr<RoutineLife> Routine::Life() const {
  if (!handle_) throw MissingReference(endedWithComponent);
  auto& life = handle_.promise().life_;
  if (!life) life = std::make_shared<RoutineLife>();
  // Otherwise this is set only when the frame is destroyed, which a kept routine puts off.
  if (handle_.done()) life->finished_ = true;
  return life;
}

void RoutineLife::Stop() {
  stopped_ = true;
  Routines& routines = App::State<Routines>();
  // Without this DropEnded would return at once. If another routine waits for the stopped one,
  // that chain stays until the next step, where the waiting one receives an exception.
  routines.haveEnded_ = true;
  routines.DropEnded();
}

Routine::promise_type::promise_type(Component& owner)
    : owner_(owner), number_(owner.RoutineNumber()) {
  Routines::Note(owner);
}

bool Routine::promise_type::SkipsPause() {
  constexpr int mostAtOnce = 1000;  // then one that never ends lets a frame pass
  // Pauses 1 to 999 are skipped, the 1000th is waited for, and then the count goes on likewise.
  return App::Current().instant && ++skippedPauses_ % mostAtOnce != 0;
}

void Routine::promise_type::Suspend(Wait& wait) {
  wait.since = App::Current().frame;
  // The wait lies in the suspended frame, so the pointer holds until the routine is resumed or
  // destroyed.
  App::State<Routines>().waiting_.push_back({Handle::from_promise(*this), &wait});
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
  if (outermost.promise().keeper_) return;  // who may still ask how it went
  if (const std::exception_ptr& error = outermost.promise().error_) {
    try {
      // Thrown again only to make it the current exception while it is reported.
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
    // With a caller, the frame stays: the caller's awaiter takes the error from it and then
    // destroys it.
    if (!routine.promise().caller_) return Finish(routine);
    routine = routine.promise().caller_;
  }
}

bool Routines::IsReady(size_t index, bool endOfFrame) {
  Wait& wait = *waiting_[index].wait;
  if (endOfFrame || wait.what == Wait::For::EndOfFrame) {
    return endOfFrame && wait.what == Wait::For::EndOfFrame;
  }
  const App& app = App::Current();
  // Even Seconds(0) waits for a later frame, so a loop of such waits can't hold up this one.
  if (wait.since == app.frame) return false;
  if (wait.what != Wait::For::Condition) {
    return (wait.what == Wait::For::GameTime ? app.now : app.realNow) >= wait.until;
  }

  // The condition may end its own routine, and the wait with it.
  auto condition = std::move(wait.condition);
  std::exception_ptr error;
  bool isMet = false;
  try {
    isMet = condition();
  } catch (...) {
    error = std::current_exception();
  }
  // Looked up by index, since the condition may have started routines and made the list grow. If
  // the entry is empty, `wait` is gone with its frame and mustn't be touched.
  if (!waiting_[index].routine) return false;
  wait.condition = std::move(condition);
  wait.error = error;
  return isMet || error;
}

// Who waits for a routine that has lost its component hears of it.
bool Routines::EndIfOver(size_t index) {
  Routine::Handle over;  // the outermost one of the chain that is
  // Goes from the innermost outwards. If A waits for B and B for C, and B is over, A is resumed
  // with the exception, and its awaiter frees B and with it C.
  for (auto link = waiting_[index].routine; link; link = link.promise().caller_) {
    if (link.promise().IsOver()) over = link;
  }
  if (!over) return false;

  waiting_[index].routine = nullptr;
  if (const Routine::Handle caller = over.promise().caller_) {
    over.promise().error_ = std::make_exception_ptr(MissingReference(endedWithComponent));
    Resume(caller);
  } else {
    over.destroy();
  }
  return true;
}

void Routines::Step() { ResumeReady(false); }
void Routines::StepEndOfFrame() { ResumeReady(true); }

void Routines::ResumeReady(bool endOfFrame) {
  // Routines that begin to wait meanwhile join at the end, for the next time. If they are over,
  // they end now: their component's memory won't outlive the frame.
  for (size_t i = 0, count = waiting_.size(); i < waiting_.size(); ++i) {
    if (!waiting_[i].routine || EndIfOver(i)) continue;
    if (i < count && IsReady(i, endOfFrame)) {
      // The entry is emptied before the routine runs, as it may end, or wait again under a new
      // entry.
      Resume(std::exchange(waiting_[i].routine, nullptr));
    }
  }
  // Entries are removed only here, after the loop, so that indexes in use stay right.
  std::erase_if(waiting_, [](const Waiting& waiting) { return !waiting.routine; });
}

void Routines::Note(Component& owner) { owner.hasRoutines_ = true; }

void Routines::End(Component& owner) {
  if (!std::exchange(owner.hasRoutines_, false)) return;
  // Only marks them: one of them may be running right now and be the one that ends its component.
  ++owner.routineNumber_;
  haveEnded_ = true;
}

void Routines::DropEnded() {
  if (!std::exchange(haveEnded_, false)) return;
  for (size_t i = 0; i < waiting_.size(); ++i) {
    if (!waiting_[i].routine) continue;
    const Routine::Handle outermost = Outermost(waiting_[i].routine);
    // If only an inner routine is over, the outer one must still hear of it, which EndIfOver sees
    // to.
    if (!outermost.promise().IsOver()) continue;
    // Emptied before the frame goes: destructors in it may call this again, which mustn't find it.
    waiting_[i].routine = nullptr;
    outermost.destroy();
  }
}

Routines::~Routines() {
  for (size_t i = 0; i < waiting_.size(); ++i) {
    if (waiting_[i].routine) Outermost(std::exchange(waiting_[i].routine, nullptr)).destroy();
  }
}
