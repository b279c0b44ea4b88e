#pragma once

#include "engine/Graphic.h"

// Fades, locks or lets taps through for all widgets below it. Groups within groups add up.
class CanvasGroup : public DrawScope {
  COMPONENT(CanvasGroup, DrawScope)

 public:
  void BeginDraw(DrawList& list) override;

  float alpha = 1;
  Color tint;                // of all that lies below
  bool interactable = true;  // false: its buttons, fields and sliders look and act switched off
  bool blocksTaps = true;    // false: fingers reach what lies behind
  bool isLeaving = false;    // it plays its way out; what opens meanwhile doesn't show it behind
  bool isGround = false;     // popups show it behind them, also while it still fades in
};
