#pragma once

#include <vector>

#include "engine/Content.h"
#include "engine/Control.h"

// Something to click. What a click does is set in content, in code, or both:
//
//   "Button": { "click": ["..:GardenGate.Open", "Sound.Play(gate)"] }
//   closeButton->SetListener(Do(&Hub::Close));
class Button : public Control {
  COMPONENT(Button, Control)

 public:
  void SetListener(Action listener);  // in place of all former ones; bindings of content stay
  void AddListener(Action listener);
  void ClearListeners();
  bool HasListeners() const { return !click.empty() || !listeners_.empty(); }

  // What a click does; nothing while it is switched off. It may destroy the button.
  void Press();
  void OnPointerClick(const Pointer&) override { Press(); }

 private:
  std::vector<Binding> click;
  std::vector<Action> listeners_;
};
