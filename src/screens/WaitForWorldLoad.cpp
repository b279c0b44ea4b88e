/*
 * Casts a short ray straight down once per real second; the first hit ends the loop and enables
 * the character's collider, each miss is counted.
 */
#include "screens/WaitForWorldLoad.h"

#include "engine/Collider.h"

DESCRIBE(WaitForWorldLoad, distToGround, character)

Routine WaitForWorldLoad::CheckCO() {
  for (;;) {
    co_await RealSeconds(1);
    if (IsGroundThere()) break;
    ++times;
  }
  character->SetEnabled(true);
}

bool WaitForWorldLoad::IsGroundThere() const {
  constexpr float margin = 0.1f;
  return !Collider::Ray(Owner().WorldPosition(), Vec3(0, -1, 0), distToGround + margin).empty();
}
