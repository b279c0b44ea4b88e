/*
 * Steps a number along an ease curve on an object made for that alone. Init arms the animator by
 * clearing ended; Update then does the rest and destroys the object.
 */
#include "presentation/FloatAnimator.h"

#include <utility>

#include "engine/App.h"

DESCRIBE(FloatAnimator)

SceneObject& FloatAnimator::CreateNewAnimation(Callback<float> setter, float start, float end,
    float speed, Action onFinish, bool useUnscaledTime, EaseType easeType) {
  SceneObject& object = SceneObject::Create("float_anim");
  object.Add<FloatAnimator>().Init(
      std::move(setter), start, end, speed, std::move(onFinish), useUnscaledTime, easeType);
  return object;
}

void FloatAnimator::Init(Callback<float> newSetter, float from, float to, float seconds,
    Action finished, bool unscaled, EaseType ease) {
  setter = std::move(newSetter);
  start = from;
  end = to;
  speed = seconds;
  onFinish = std::move(finished);
  useUnscaledTime = unscaled;
  easeType = ease;
  progress = 0;
  ended = false;
}

float FloatAnimator::GetDeltaTime() const {
  const App& app = App::Current();
  return useUnscaledTime ? app.realFrameTime : app.frameTime;
}

void FloatAnimator::Update() {
  if (ended) return;
  // With speed 2 and frames of half a second, progress is 0, 0.25, 0.5 and 0.75 in the first four
  // updates; the fifth sets the end itself.
  if (progress >= 1) {
    ended = true;
    setter(end);
    onFinish();
    Owner().Destroy();
    return;
  }

  // While time stands still the setter is not called.
  if (GetDeltaTime() == 0) return;
  setter(Easing::Ease(easeType, start, end, progress));
  progress += GetDeltaTime() / speed;
}
