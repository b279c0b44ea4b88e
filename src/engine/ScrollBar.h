#pragma once

#include "engine/Control.h"

class Widget;

// Shows which part of a list is seen, and moves it when dragged. A ScrollView drives those it is
// given.
class ScrollBar : public Control, public DragEvents {
  COMPONENT(ScrollBar, Control)

 public:
  float Value() const { return value_; }       // 0 at the bottom or left, 1 at the top or right
  void SetValue(float to);                     // tells its listener when it has changed
  void Show(float value, float visiblePart);   // tells nobody
  void SetListener(Callback<float> listener);  // in place of the former one

  void OnPointerDown(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;

 private:
  float PartAt(Vec2 screenPoint) const;  // of its length

  bool vertical = true;
  Ref<Widget> thumb;
  float value_ = 1, visiblePart_ = 1;
  float grabbedAt_ = 0;  // from the thumb's start, in parts of the bar
  Callback<float> listener_;
};
