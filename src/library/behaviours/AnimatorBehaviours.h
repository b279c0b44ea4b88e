#pragma once

#include "engine/Animator.h"
#include "engine/Curve.h"

// For the states of animator controllers: "behaviours": [{ "AnimatorSpeed": { "speed": 2 } }].

// The whole animator runs at that speed while it is in the state.
class AnimatorSpeed : public StateBehaviour {
  COMPONENT(AnimatorSpeed, StateBehaviour)

 public:
  void OnStateEnter(Animator& animator, const StateInfo&, int layer) override;
  void OnStateUpdate(Animator& animator, const StateInfo&, int layer) override;
  void OnStateExit(Animator& animator, const StateInfo&, int layer) override;

 private:
  float speed = 1;
  float speedBefore = 1;
};

// Its speed changes on the way through the state's clip, anew in each round of a loop. What it is
// at the end stays.
class AnimatorSpeedCurve : public StateBehaviour {
  COMPONENT(AnimatorSpeedCurve, StateBehaviour)

 public:
  void OnStateEnter(Animator& animator, const StateInfo& state, int layer) override;
  void OnStateUpdate(Animator& animator, const StateInfo& state, int layer) override;
  void OnStateExit(Animator& animator, const StateInfo& state, int layer) override;

 private:
  void SetSpeed(Animator& animator, const StateInfo& state) const;

  Curve speedCurve{{0, 2, TweenEaseType::linear}, {1, 1, TweenEaseType::linear}};
  float speedBefore = 1;  // what the curve multiplies
};

// Several things with the same clip don't move in step.
class RandomFrameOnStart : public StateBehaviour {
  COMPONENT(RandomFrameOnStart, StateBehaviour)

 public:
  void OnStateEnter(Animator& animator, const StateInfo&, int layer) override;
};
