/*
 * Changes how an animator plays while it is in a state: two behaviours set its speed, and one
 * jumps to a random place on entry. Entry must come first for the speeds, since it stores the
 * speedBefore that later calls use. That speed belongs to the animator, not to the state's layer.
 */
#include "library/behaviours/AnimatorBehaviours.h"

#include <cmath>

#include "engine/App.h"
#include "engine/Random.h"

DESCRIBE(AnimatorSpeed, speed)
DESCRIBE(AnimatorSpeedCurve, speedCurve)
DESCRIBE(RandomFrameOnStart)

void AnimatorSpeed::OnStateEnter(Animator& animator, const StateInfo&, int) {
  speedBefore = std::exchange(animator.speed, speed);
}
void AnimatorSpeed::OnStateUpdate(Animator& animator, const StateInfo&, int) {
  // Set again in each update, so a speed set elsewhere in the meantime doesn't last.
  animator.speed = speed;
}
void AnimatorSpeed::OnStateExit(Animator& animator, const StateInfo&, int) {
  animator.speed = speedBefore;
}

void AnimatorSpeedCurve::OnStateEnter(Animator& animator, const StateInfo& state, int) {
  speedBefore = animator.speed;
  SetSpeed(animator, state);
}
void AnimatorSpeedCurve::OnStateUpdate(Animator& animator, const StateInfo& state, int) {
  SetSpeed(animator, state);
}
void AnimatorSpeedCurve::OnStateExit(Animator& animator, const StateInfo& state, int) {
  SetSpeed(animator, state);
}
void AnimatorSpeedCurve::SetSpeed(Animator& animator, const StateInfo& state) const {
  // The whole rounds are cut off: a time of 2.25 reads the curve at 0.25. Multiplying speedBefore,
  // not the current speed, keeps the factors from piling up.
  animator.speed = speedBefore * speedCurve.At(std::fmod(state.normalisedTime, 1.0f));
}

void RandomFrameOnStart::OnStateEnter(Animator& animator, const StateInfo&, int layer) {
  animator.Jump(App::State<Random>().Between(0, 1), layer);
}
