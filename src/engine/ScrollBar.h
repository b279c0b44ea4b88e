#pragma once

#include "engine/Control.h"

class Widget;

// Shows which part of a list is seen, and moves it when dragged. Scroll views drive theirs.
class ScrollBar : public Control, public DragEvents {
  COMPONENT(ScrollBar, Control)

 public:
  float Value() const { return value_; }  // 0 at the bottom or left, 1 at the top or right
  void SetValue(float to);                // tells its listener when it has changed
  void SetVisiblePart(float fraction);    // the thumb's length
  void SetListener(Callback<float> listener);

  void OnPointerDown(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;

 private:
  void OnCreate() override;
  void Show();

  bool vertical = true;
  Ref<Widget> thumb;  // hangs on the bar's whole length
  float value_ = 1, visiblePart_ = 1;
  float grabbedAt_ = 0;
  Callback<float> listener_;
};
