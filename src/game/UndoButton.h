#pragma once

#include "engine/Component.h"

class Animator;
class Button;

// Comes when there is a move to take back, and goes with the last one.
class UndoButton : public Component {
  COMPONENT(UndoButton, Component)

 public:
  void Show();
  void Hide();

 private:
  Ref<Animator> animator;
  Ref<Button> button;
};
