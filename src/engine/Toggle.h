#pragma once

#include <vector>

#include "engine/Content.h"
#include "engine/Control.h"

// A switch that is on or off.
class Toggle : public Control {
  COMPONENT(Toggle, Control)

 public:
  bool IsOn() const { return on; }
  void SetOn(bool to);                           // tells its listener when it has changed
  void SetListener(Callback<bool> newListener);  // in place of the former one
  void OnPointerClick(const Pointer&) override;

 private:
  void OnCreate() override;
  void Show();

  bool on = false;
  Ref<SceneObject> onLook, offLook;  // shown while it is on, or off
  std::vector<Binding> changed;
  Callback<bool> listener_;
};
