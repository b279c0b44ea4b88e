/*
 * Readies a card for reuse: size and place come first, then it is switched on and off again,
 * except in instant mode.
 */
#include "game/PoolableCard.h"

#include "engine/App.h"
#include "presentation/CameraManager.h"

DESCRIBE(PoolableCard)

void PoolableCard::ResetPoolable() {
  const float scale = Manager::Get<CameraManager>()->GetAdjustedScale();
  Owner().scale = {scale, scale, Owner().scale.z};
  Owner().SetWorldPosition({0, 100, 0});
  if (App::Current().instant) return;
  Owner().SetActive(true);  // whatever was going on with it ends
  Owner().SetActive(false);
}
