#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"

class Sprite;

// Runs the material of the sprite beside it once through, by its "_time". Before and after that the
// sprite isn't seen.
class ScrollingTextureMaterialController : public Component {
  COMPONENT(ScrollingTextureMaterialController, Component)

 public:
  void ScrollTexture();

 private:
  void OnCreate() override;
  Routine ScrollCO();

  float minYuv = 0, maxYuv = 1;
  float scrollSpeed = 1;  // a second
  bool scrollFromTop = true;
  Ref<Sprite> spriteRenderer;
};
