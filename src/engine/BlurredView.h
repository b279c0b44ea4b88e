#pragma once

#include "engine/Component.h"
#include "engine/Pixels.h"

class CanvasGroup;

// Shows on the RawImage beside it what the player saw when it was switched on, out of focus: so a
// popup has a calm ground. Later changes behind it are not seen.
class BlurredView : public Component {
  COMPONENT(BlurredView, Component)

 public:
  // What the player sees now, so many pixels high, without the outermost group that the object
  // belongs to.
  static Pixels PhotographBehind(const SceneObject& object, int height);

 private:
  void OnEnable() override;

  // What is not to be in the picture, with all that lies below. If not given, all that this one
  // belongs to.
  Ref<CanvasGroup> popup;
  float blur = 6;  // art units
};
