#pragma once

#include "engine/Component.h"

// Shows one of two objects: what is on, or what is off.
class ObjectSwaper : public Component {
  COMPONENT(ObjectSwaper, Component)

 public:
  void Enable(bool enable);
  void Swap();

 private:
  Ref<SceneObject> active, inactive;
};
