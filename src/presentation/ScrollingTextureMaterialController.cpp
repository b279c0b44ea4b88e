/*
 * Plays a material once by moving its "_time" a little each frame. ScrollTexture stops a run in
 * progress before it starts ScrollCO, so two loops don't write the same value.
 */
#include "presentation/ScrollingTextureMaterialController.h"

#include "engine/App.h"
#include "engine/Sprite.h"

DESCRIBE(ScrollingTextureMaterialController, minYuv, maxYuv, scrollSpeed, scrollFromTop)

void ScrollingTextureMaterialController::OnCreate() {
  spriteRenderer = Get<Sprite>();
  spriteRenderer->SetEnabled(false);
}

void ScrollingTextureMaterialController::ScrollTexture() {
  StopRoutines();
  ScrollCO();
}

Routine ScrollingTextureMaterialController::ScrollCO() {
  spriteRenderer->SetEnabled(true);
  const float direction = scrollFromTop ? 1 : -1;
  // With the default range and a scrollSpeed of 0.5, either direction takes about two seconds.
  float at = scrollFromTop ? minYuv : maxYuv;
  while (scrollFromTop ? at < maxYuv : at > minYuv) {
    spriteRenderer->OwnMaterial().SetFloat("_time", at);
    at += direction * scrollSpeed * App::Current().frameTime;
    co_await NextFrame();
  }
  spriteRenderer->SetEnabled(false);
}
