#pragma once

#include "engine/Routine.h"

class Collider;

// Somebody who is there before the ground under him has loaded: once a second it looks whether
// there is any, and then lets him stand on it.
class WaitForWorldLoad : public Component {
  COMPONENT(WaitForWorldLoad, Component)

 public:
  float distToGround = 3;
  int times = 0;  // that there was none

 private:
  void OnEnable() override { CheckCO(); }
  Routine CheckCO();
  bool IsGroundThere() const;

  Ref<Collider> character;  // off until then
};
