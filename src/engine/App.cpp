/*
 * Plays an App frame by frame on its thread and tears it down at the end. Advance cuts a long
 * frame into steps, and PlayStep takes each through messages, input, updates, tweens and animators
 * in a fixed order. New components wait in starting_ for StartNew, while ForAllRunning calls those
 * in updating_. What has ended stays in memory until EndFrame has FreeEnded remove it, so pointers
 * to it hold within a step. AppLoop hands the legacy of an ended App to the next.
 */
#include "engine/App.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/Animator.h"
#include "engine/Inbox.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Panels.h"
#include "engine/PointerEvents.h"
#include "engine/Preferences.h"
#include "engine/RigidBody.h"
#include "engine/Routine.h"
#include "engine/SceneObject.h"
#include "engine/Scenes.h"
#include "engine/Timer.h"
#include "engine/Tween.h"
#include "engine/TypeName.h"

thread_local App* App::current = nullptr;

namespace {

constexpr double longestStep = 0.05;  // seconds

// After a longer one, in a debugger or on a sleeping machine, the game goes on where it was.
constexpr double longestFrame = 1;
constexpr const char* logLegacy = "log";

// A new logger is stored in the legacy too, so the App that follows goes on with the same one.
std::shared_ptr<Logger> InheritLogger(Legacy& legacy) {
  std::any& logger = legacy[logLegacy];
  if (!logger.has_value()) logger = std::make_shared<Logger>();
  return std::any_cast<std::shared_ptr<Logger>>(logger);
}

}  // namespace

// Works only inside a catch block, as it throws the present exception once more to learn its type.
void ReportException(const Object* where) noexcept {
  const std::string place = where ? where->Name() : "an object that has gone";
  try {
    throw;
  } catch (const std::exception& error) {
    LogException("In " + place + ": " + error.what());
  } catch (...) {
    LogException("In " + place + ": something that is no exception was thrown");
  }
}

App& App::Current() {
  if (!current) throw std::logic_error("No App runs on this thread");
  return *current;
}

// InheritLogger needs the member legacy, as the parameter has been moved from by then. So legacy
// has to be declared before logger.
App::App(Files files, Legacy handedOver)
    : files(std::move(files)),
      legacy(std::move(handedOver)),
      inbox(std::make_shared<Inbox>()),
      logger(InheritLogger(legacy)) {
  if (current) throw std::logic_error("Another App already runs on this thread");
  current = this;
  Logger::MakeCurrent(logger.get());
  root_ = std::make_unique<SceneObject>("World");
  root_->awake_ = true;
}

App::~App() {
  inbox->Close();
  // Who builds on another has come after it, and ends before it.
  for (size_t i = updating_.size(); i-- > 0;) {
    Component& component = *updating_[i];
    if (component.Alive()) Guarded(component, [&] { component.OnQuit(); });
  }
  for (int i = 0; i < root_->ChildCount(); ++i) root_->Child(i).Destroy();
  FreeEnded();
  // The states go in the reverse order of KeepState. Both lists own each state, so its slot is
  // emptied before the entry here lets go of it.
  while (!statesInOrder_.empty()) {
    states_[std::ranges::find(states_, statesInOrder_.back()) - states_.begin()].reset();
    statesInOrder_.pop_back();
  }
  root_.reset();
  preferences_.reset();
  Logger::MakeCurrent(nullptr);
  // Cleared last, since whatever is freed above may still ask for App::Current.
  current = nullptr;
}

size_t App::NextStateIndex() {
  static size_t next = 0;
  return next++;
}

// An unused slot is null. The reference holds only until a higher index makes the list grow.
std::shared_ptr<void>& App::StateAt(size_t index) {
  if (states_.size() <= index) states_.resize(index + 1);
  return states_[index];
}

void App::KeepState(size_t index, std::shared_ptr<void> state) {
  StateAt(index) = state;
  statesInOrder_.push_back(std::move(state));
}

Preferences& App::preferences() {
  if (!preferences_) preferences_ = std::make_unique<Preferences>(files.data);
  return *preferences_;
}

// ---- The frame

void App::Advance(double seconds) {
  // 0.12 seconds give three steps of 0.04. The small subtraction keeps a rounding error from
  // adding a step, and a frame of 0 seconds still gets one.
  stepsOfFrame = std::max(1, static_cast<int>(std::ceil(seconds / longestStep - 1e-6)));
  for (int i = 0; i < stepsOfFrame && !ended; ++i) {
    if (i > 0) EndFrame();
    Guarded(*root_, [&] { PlayStep(seconds / stepsOfFrame); });
  }
  if (!ended) Draw();
  EndFrame();
}

void App::Step(double seconds) {
  stepsOfFrame = 1;
  Guarded(*root_, [&] { PlayStep(seconds); });
  Draw();
  EndFrame();
}

void App::Draw() {
  if (draw) Guarded(*root_, draw);
}

void App::PlayStep(double seconds) {
  ++frame;
  realFrameTime = static_cast<float>(seconds);
  realNow += seconds;
  frameTime = static_cast<float>(seconds * timeScale);
  now += seconds * timeScale;

  logger->DeliverToMainThread();
  for (const auto& message : inbox->TakeAll()) Guarded(*root_, message);
  State<Scenes>().Step();
  State<Input>().Step();
  State<Pointers>().Step();

  // Called three times in a step, so that what messages and input bring starts before the fixed
  // steps, what those bring before Update, and what Update, routines and tweens bring before
  // LateUpdate.
  StartNew();
  FixedSteps();
  StartNew();
  ForAllRunning([](Component& component) {
    if (component.updates_) component.Update();
  });
  State<Routines>().Step();
  State<Timers>().Step();
  State<Tweens>().Step(frameTime, realFrameTime);
  State<Animators>().Step(frameTime, realFrameTime);
  StartNew();
  ForAllRunning([](Component& component) {
    if (component.lateUpdates_) component.LateUpdate();
  });
  State<Panels>().Step();
}

// All that is new has started before any of it is updated.
void App::StartNew() {
  // The size is read anew each time, so what an OnStart adds is started in the same round.
  for (size_t i = 0; i < starting_.size(); ++i) {
    Component& component = *starting_[i];
    if (component.started_ || !component.running_) continue;
    component.started_ = true;
    component.fixedUpdates_ = component.updates_ = component.lateUpdates_ = true;
    Guarded(component, [&] { component.OnStart(); });
  }
  starting_.clear();
}

void App::FixedSteps() {
  // With a fixedStep of 0.02, a frame of 0.05 plays two steps and leaves 0.01 for the next frame.
  fixedTimeLeft_ += frameTime;
  const float duration = frameTime;
  while (fixedStep > 0 && fixedTimeLeft_ >= fixedStep) {
    fixedTimeLeft_ -= fixedStep;
    // Whoever reads frameTime in FixedUpdate finds the fixed step there; the frame's own is put
    // back after the loop.
    frameTime = fixedStep;
    ForAllRunning([](Component& component) {
      if (component.fixedUpdates_) component.FixedUpdate();
    });
    State<Physics>().Step(fixedStep);
  }
  frameTime = duration;
}

void App::EndFrame() {
  State<Routines>().StepEndOfFrame();
  FreeEnded();
  if (preferences_) preferences_->SaveInBackground();
}

void App::Pause(bool nowPaused) {
  if (paused == nowPaused) return;
  paused = nowPaused;
  ForAllRunning([nowPaused](Component& component) { component.OnPause(nowPaused); });
  // AppLoop plays no frames while paused, so no EndFrame would save until the game goes on.
  if (preferences_) preferences_->Save();
}

// New components join at the end and wait for the next round.
template <class F>
void App::ForAllRunning(F code) {
  for (size_t i = 0, count = updating_.size(); i < count; ++i) {
    Component& component = *updating_[i];
    if (component.running_ && component.Alive()) Guarded(component, [&] { code(component); });
  }
}

void App::FreeEnded() {
  if (ended_.empty()) return;
  const auto hasEnded = [](const auto& part) { return !part->Alive(); };
  // Both lists hold bare pointers, so they are cleaned before anything is freed.
  std::erase_if(updating_, hasEnded);
  std::erase_if(starting_, hasEnded);

  // An object below one that has ended goes with it.
  const auto goesWithParent = [](const SceneObject* object) {
    for (object = object->parent_; object; object = object->parent_) {
      if (!object->Alive()) return true;
    }
    return false;
  };
  std::vector<std::unique_ptr<SceneObject>> objects;  // freed at the end of this function
  std::vector<std::unique_ptr<Component>> components;
  std::vector<SceneObject*> parents;
  // Emptied before the loop, so that what ends while this runs waits for the next call.
  for (SceneObject* object : std::exchange(ended_, {})) {
    if (object->Alive()) {
      for (auto& component : object->components_) {
        if (hasEnded(component)) components.push_back(std::move(component));
      }
      std::erase(object->components_, nullptr);
    } else if (object->parent_ && !goesWithParent(object)) {
      // Only the topmost of several ended objects leaves its parent and takes the others along.
      // That parent is therefore alive and can be told below.
      parents.push_back(object->parent_);
      objects.push_back(object->Leave());
    }
  }
  for (SceneObject* parent : parents) parent->TellChildrenChanged();
}

// ---- One App after the other

AppLoop::AppLoop(Begin begin) : begin_(std::move(begin)), app_(begin_({})) {}

bool AppLoop::Advance(double seconds) {
  // After 3 seconds the game plays 1 and counts 2 as missed; while paused, all of it is missed.
  const double played = app_->paused ? 0 : std::min(seconds, longestFrame);
  app_->missed += seconds - played;
  if (!app_->paused) app_->Advance(played);
  if (app_->quits) return false;
  if (app_->ended) {
    Legacy legacy = std::move(app_->legacy);
    // The old App has to be gone before begin_ makes another, as the constructor throws while one
    // is current on this thread.
    app_.reset();
    app_ = begin_(std::move(legacy));
  }
  return true;
}
