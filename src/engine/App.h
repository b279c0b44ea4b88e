#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Files.h"
#include "engine/Ref.h"

class Component;
class Inbox;
class Logger;
class Preferences;
class SceneObject;

// What outlives a restart, handed over by name: developer mode, the log list and the like.
using Legacy = std::map<std::string, std::any, std::less<>>;

// One running game: everything that changes hangs from it. An App belongs to the thread that made
// it, so eight threads can play eight games at once.
class App {
 public:
  explicit App(Files files, Legacy legacy = {});
  ~App();
  App(const App&) = delete;

  static App& Current();  // the App of this thread; throws when there is none
  static bool Exists() { return current; }

  // The one T of this App, made when first asked for. It takes the place of a static variable.
  template <class T>
  static T& State() {
    std::shared_ptr<void>& state = Current().StateAt(stateIndex<T>);
    if (!state) {
      // Its constructor may ask for other states, which moves the list.
      auto made = std::make_shared<T>();
      Current().KeepState(stateIndex<T>, made);
      return *made;
    }
    return *static_cast<T*>(state.get());
  }

  // Plays a frame and draws it once. A long frame is played in steps of at most 0.05 s, so that a
  // slow machine sees the same things happen in the same order.
  void Advance(double seconds);

  // Plays one step: input, fixed steps, updates, routines and timers, tweens, animators, late
  // updates. Then come drawing and what waits for the end of the frame.
  void Step(double seconds);

  void Draw();  // as it is now

  // The player has left for another program, or is back. An AppLoop plays no frames meanwhile.
  void Pause(bool paused);
  // May be asked anywhere: the frame ends, then whoever steps this App makes a new one.
  void Restart() { ended = true; }
  void Quit() { ended = quits = true; }

  double now = 0;      // seconds of game time since the start
  double realNow = 0;  // the same without the time scale
  double missed = 0;   // seconds that passed while the game stood still, in the background or so
  double Clock() const { return realNow + missed; }  // for countdowns: it never stands still
  float frameTime = 0;                               // seconds of game time of this step
  float realFrameTime = 0;
  float timeScale = 1;      // 0 freezes game time; updates still run
  float fixedStep = 0.02f;  // seconds
  int targetFrameRate = 60;
  int frame = 0;
  int stepsOfFrame = 1;  // until the next picture: a long frame is played in several
  bool instant = false;  // the bot plays: what takes time ends inside the call that starts it
  bool ended = false;    // by Restart or Quit
  bool quits = false;
  bool paused = false;

  Files files;  // other threads take a copy: content may arrive at any time
  Preferences& preferences();

  Legacy legacy;
  const std::shared_ptr<Inbox> inbox;  // for other threads
  const std::shared_ptr<Logger> logger;
  std::function<void()> draw;  // attached from outside

 private:
  friend class Component;
  friend class SceneObject;
  friend class Scenes;

  static size_t NextStateIndex();  // numbers are given before main begins and never change
  template <class T>
  inline static const size_t stateIndex = NextStateIndex();
  std::shared_ptr<void>& StateAt(size_t index);
  void KeepState(size_t index, std::shared_ptr<void> state);

  void PlayStep(double seconds);
  void EndFrame();
  void FixedSteps();
  void StartNew();
  template <class F>
  void ForAllRunning(F code);
  void NoteEnded(SceneObject& object) { ended_.push_back(&object); }
  void FreeEnded();

  static thread_local App* current;
  std::vector<std::shared_ptr<void>> states_, statesInOrder_;
  std::unique_ptr<SceneObject> root_;
  std::unique_ptr<Preferences> preferences_;
  std::vector<Component*> updating_;  // in the order of their creation
  std::vector<Component*> starting_;  // they run for the first time
  std::vector<SceneObject*> ended_;   // they, or components of theirs: freed when the frame ends
  double fixedTimeLeft_ = 0;
};

// Plays one App after the other: when one has asked for a restart, the next is made of its legacy.
class AppLoop {
 public:
  using Begin = std::function<std::unique_ptr<App>(Legacy)>;
  explicit AppLoop(Begin begin);

  bool Advance(double seconds);  // false when the game has quit
  App& app() { return *app_; }

 private:
  Begin begin_;
  std::unique_ptr<App> app_;
};
