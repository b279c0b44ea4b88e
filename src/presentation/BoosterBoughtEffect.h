#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"

class Picture;

// The icon of something that the player has got: it flies to where that belongs, and goes in there.
class BoosterBoughtEffect : public Component {
  COMPONENT(BoosterBoughtEffect, Component)

 public:
  // Both positions are in the world. It starts at once and is gone some time after it has arrived.
  void Init(Ref<Picture> sprite, Vec3 initialPosition, Vec3 targetPosition,
      Action startCallback = {}, Action finishCallback = {});

 private:
  Routine ShrinkCO();

  float scaleTime = 1.5f;  // seconds in which it shrinks
};
