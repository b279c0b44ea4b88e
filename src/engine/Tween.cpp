#include "engine/Tween.h"

#include <algorithm>

#include "engine/App.h"

struct RunningTween {
  AnyRef target;
  Timing timing;
  std::function<void(float)> step;
  Action landed;
  float time = 0;
  bool over = false;
};

void Tween::Cancel() {
  if (const auto running = running_.lock()) Tweens::End(*running);
}

bool Tween::IsRunning() const {
  const auto running = running_.lock();
  return running && !running->over;
}

void Tweens::End(RunningTween& tween) {
  tween.over = true;
  const auto step = std::move(tween.step);  // what they hold goes when the tween is marked
  const Action landed = std::move(tween.landed);
}

Tween Tweens::Run(
    const Object& target, Timing timing, std::function<void(float)> step, Action landed) {
  if (App::Current().instant) {
    Guarded(target, [&] { step(1); });
    landed();
    return {};
  }
  auto tween = std::make_shared<RunningTween>(
      RunningTween{AnyRef(target), timing, std::move(step), std::move(landed), -timing.delay});
  running_.push_back(tween);
  Tween handle;
  handle.running_ = tween;
  return handle;
}

void Tweens::Drop(const Object& target) {
  for (size_t i = 0; i < running_.size(); ++i) {
    const auto tween = running_[i];
    if (!tween->over && tween->target.GetObject() == &target) End(*tween);
  }
}

void Tweens::DropMissing() {
  for (size_t i = 0; i < running_.size(); ++i) {
    const auto tween = running_[i];
    if (!tween->over && !tween->target) End(*tween);
  }
}

void Tweens::Step(float gameSeconds, float realSeconds) {
  for (size_t i = 0, count = running_.size(); i < count; ++i) {
    const auto tween = running_[i];
    if (tween->over) continue;
    const Timing& timing = tween->timing;
    tween->time += timing.realTime ? realSeconds : gameSeconds;
    if (tween->time < 0) continue;
    const float fraction = timing.seconds > 0 ? std::min(tween->time / timing.seconds, 1.0f) : 1;
    Guarded(*tween->target.GetObject(), [&] {
      const auto step = tween->step;
      step(fraction < 1 ? Eased(timing.ease, fraction) : 1);
    });
    if (fraction < 1 || tween->over) continue;
    const Action landed = tween->landed;
    End(*tween);
    landed();
  }
  std::erase_if(running_, [](const auto& tween) { return tween->over; });
}

void DropTweens(const SceneObject& object) { App::State<Tweens>().Drop(object); }

Tween MoveTo(Ref<SceneObject> object, Vec3 target, Timing timing, Action landed) {
  return App::State<Tweens>().Run(*object, timing,
      [object, from = object->WorldPosition(), target](float fraction) {
        object->SetWorldPosition(fraction == 1 ? target : from + (target - from) * fraction);
      },
      std::move(landed));
}
