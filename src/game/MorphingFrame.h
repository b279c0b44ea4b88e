#pragma once

#include "engine/Component.h"
#include "engine/Picture.h"

class BoardCard;
class ScrollingTextureMaterialController;
class Sprite;

// The frame of a card that changes. Its arrows say how: up or down by a rank, in the colour of the
// card, or to any other card.
class MorphingFrame : public Component {
  COMPONENT(MorphingFrame, Component)

 public:
  void Init(const BoardCard& boardCard);  // a card that doesn't change loses its frame
  void ScrollBlend();                     // light runs over it: it changes
  void Disable();                         // it is gone

 private:
  Ref<Picture> changerSprite, morpherSprite, redArrowSprite, blackArrowSprite;
  Ref<Sprite> frame, morphArrowUp, morphArrowDown;
  Ref<SceneObject> morphArrowBlack, morphArrowRed;
  Ref<ScrollingTextureMaterialController> scrollController;
};
