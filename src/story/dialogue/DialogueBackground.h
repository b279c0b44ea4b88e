#pragma once

#include "engine/Component.h"
#include "engine/Tween.h"

class Widget;

// The bars above and below the stage.
class DialogueBackground : public Component {
  COMPONENT(DialogueBackground, Component)

 public:
  void Show(float height);
  void Hide() { Show(0); }

 private:
  void SetBarHeight(float height);

  Ref<Widget> topBar, bottomBar;
  float target = -1;
  Tween change;
};
