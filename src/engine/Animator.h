#pragma once

#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Content.h"

class Animator;
class AnimatorController;
struct AnimatorEvent;
struct AnimatorState;
struct AnimatorTrack;

// What an animator plays on one layer.
struct StateInfo {
  std::string_view name;
  float seconds = 0;         // the length of its clip, at the state's own speed
  float speed = 1;           // the state's own
  float normalisedTime = 0;  // 1 at the end of the clip; a loop counts on
};

// Code that hangs on a state of a controller. Each animator has its own copy, with the fields that
// content gives it: Get<Animator>().Behaviour<OnStateExitEventBehaviour>().
class StateBehaviour : public Object {
  COMPONENT(StateBehaviour, Object)

 public:
  virtual void OnStateEnter(Animator&, const StateInfo&, int layer) {}
  virtual void OnStateUpdate(Animator&, const StateInfo&, int layer) {}
  virtual void OnStateExit(Animator&, const StateInfo&, int layer) {}

 private:
  friend class Animator;
  const AnimatorState* state_ = nullptr;
};

// Plays the clips that a designer has drawn, as its controller says: see docs/motion.md.
//
// It steps after the tweens and wins over them, but writes only what its present clips animate, and
// only while they run. While its object is inactive it keeps its state. A clip calls operations of
// the components beside the animator, each once and in order, however long a frame takes. While the
// bot plays, all that a trigger sets going has ended when Trigger returns, up to a clip that loops.
class Animator : public Component {
  COMPONENT(Animator, Component)

 public:
  Animator();
  ~Animator() override;

  // What is set in an update has changed the state by the end of that frame. A trigger stays set
  // until the change that it starts. Unknown names are logged.
  void Trigger(std::string_view name);
  void ResetTrigger(std::string_view name);
  void Set(std::string_view flag, bool value);
  void Set(std::string_view flag, int value);

  // At once, from its start or any other moment of its clip.
  void Play(std::string_view state, int layer = 0, float normalisedTime = 0);
  void Jump(float normalisedTime, int layer = 0);  // within the clip that it plays

  StateInfo State(int layer = 0) const;
  float FirstClipLength() const;  // seconds

  void SetController(AnimatorController& controller);  // and begins anew with it
  void Restart();  // with its first states: for who comes out of a pool

  template <class T>
  T* Behaviour() const {  // the first of that kind, or null
    for (const auto& behaviour : behaviours_) {
      if (behaviour->GetType().Is(T::type)) return static_cast<T*>(behaviour.get());
    }
    return nullptr;
  }

  // For Validate of other components: throw a sentence that names what is missing.
  void NeedsTriggers(std::initializer_list<std::string_view> names) const;  // or flags
  void NeedsStates(std::initializer_list<std::string_view> names) const;
  void NeedsCalls(std::initializer_list<std::string_view> operations) const;  // by clip events

  void Validate() const override;

  float speed = 1;        // 0 freezes it
  bool realTime = false;  // it goes on while game time stands still

 private:
  friend class Animators;
  struct Layer;
  struct Moving;
  struct Receiver;

  // Where an object stood before a clip shifted, turned or zoomed it.
  struct Rest {
    Vec4 value{0};
    Vec4 written{0};  // while it still stands there, nobody else has placed it anew
  };

  void OnCreate() override { Prepare(); }
  void OnEnable() override;
  void OnDisable() override;

  void Prepare();
  AnimatorController& GetController() const;
  bool Knows(std::string_view parameter) const;
  Layer* FindLayer(int number);

  void Step(float seconds);
  void PlayToEnd();
  float SecondsLeft() const;  // until all layers have ended or loop
  void StepLayer(Layer& layer, float seconds);
  const AnimatorState* TakeChange(Layer& layer);
  void Enter(Layer& layer, const AnimatorState& state, float time);
  void SetTime(Layer& layer, float time);
  float Advance(Layer& layer, float seconds);
  void TellBehaviours(
      const Layer& layer, void (StateBehaviour::*hook)(Animator&, const StateInfo&, int));

  void BeginTracks(Layer& layer);
  void Write(Moving& moving, float time);

  Receiver FindReceiver(const AnimatorEvent& event) const;  // throws a sentence when there is none

  Ref<AnimatorController> controller;
  std::vector<std::unique_ptr<StateBehaviour>> behaviours_;
  std::vector<std::unique_ptr<Layer>> layers_;
  std::map<std::string, Rest> rests_;  // by the track's name
  std::map<std::string, int, std::less<>> flags_;
  // With the layers that have followed it in this step, as bits.
  std::map<std::string, unsigned, std::less<>> triggers_;
  std::vector<const AnimatorEvent*> passedEvents_;  // in this step
};

// All running animators of an App, in the order in which they began to run.
class Animators {
 public:
  void Step(float gameSeconds, float realSeconds);

 private:
  friend class Animator;
  std::vector<Animator*> running_;  // null where one has stopped in this step
};
