#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"

// Rattles a card or a blanket: the wind blows, or the pile is hit.
class ShakeEffect : public Component {
  COMPONENT(ShakeEffect, Component)

 public:
  struct Settings {
    RECORD(Settings)
    float minAngle = -6, maxAngle = 6;  // degrees, on each axis
    float time = 0.6f;                  // seconds for which it finds new ways to turn
    float speed = 60;                   // degrees a second at the start
    float damping = 60;                 // degrees a second that it loses each second
    Vec3 axis{1};                       // the weight of each axis
  };

  void ShakeOnWind(Action callback) { ShakeCO(wind, std::move(callback)); }
  void ShakeOnPile(Action callback) { ShakeCO(pile, std::move(callback)); }
  void OnResetCard();

 private:
  Routine ShakeCO(Settings settings, Action callback);

  Ref<SceneObject> visualisation;
  Settings wind, pile;
};
