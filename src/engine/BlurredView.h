#pragma once

#include "engine/Component.h"

class CanvasGroup;

// Shows on the RawImage beside it what the player saw when it was switched on, out of focus: so a
// popup has a calm ground. Later changes behind it are not seen.
class BlurredView : public Component {
  COMPONENT(BlurredView, Component)

 private:
  void OnEnable() override;
  Ref<CanvasGroup> OutermostGroup() const;

  // What is not to be in the picture, with all that lies below. If not given, all that this one
  // belongs to.
  Ref<CanvasGroup> popup;
  float blur = 6;          // art units
};
