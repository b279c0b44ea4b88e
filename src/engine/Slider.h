#pragma once

#include "engine/Control.h"

class Widget;

// A value between two ends, shown by a bar that fills, a knob that moves, or both. The player drags
// it, or with `interactable` off it is a progress bar.
class Slider : public Control, public DragEvents {
  COMPONENT(Slider, Control)

 public:
  float Value() const { return value; }
  void SetValue(float to);  // clamped; tells its listener when it has changed
  void SetRange(float from, float to);
  void SetListener(Callback<float> listener);  // in place of the former one

  void OnPointerDown(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;

 private:
  void OnCreate() override;
  void Show();
  void MoveTo(Vec2 screenPoint);

  float value = 0, minimum = 0, maximum = 1;
  bool wholeNumbers = false;
  Ref<Widget> fill;  // reaches from the left end of its parent to the value
  Ref<Widget> knob;  // hangs on its parent at the value
  Callback<float> listener_;
};
