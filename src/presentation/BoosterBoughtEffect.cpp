/*
 * Init places the icon, runs startCallback and leaves the flight to the TweeningManager. On
 * arrival finishCallback runs first, then ShrinkCO, which destroys the object.
 */
#include "presentation/BoosterBoughtEffect.h"

#include "engine/App.h"
#include "engine/Image.h"
#include "presentation/TweeningManager.h"

DESCRIBE(BoosterBoughtEffect, scaleTime)

void BoosterBoughtEffect::Init(Ref<Picture> sprite, Vec3 initialPosition, Vec3 targetPosition,
    Action startCallback, Action finishCallback) {
  Get<Image>().SetPicture(sprite);
  Owner().SetWorldPosition(initialPosition);
  startCallback();
  Manager::Get<TweeningManager>()->MoveBoosterBoughtIcon(
      Owner(), targetPosition, Do([this, finishCallback] {
        finishCallback();
        ShrinkCO();
      }));
}

Routine BoosterBoughtEffect::ShrinkCO() {
  for (float elapsed = 0; elapsed < scaleTime; elapsed += App::Current().frameTime) {
    // Each step starts from the already reduced scale, so it shrinks faster than linearly: at 0.75
    // of 1.5 seconds, half of what is left goes.
    Owner().scale = glm::mix(Owner().scale, Vec3(0), elapsed / scaleTime);
    co_await NextFrame();
  }
  Owner().Destroy();
}
