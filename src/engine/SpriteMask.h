#pragma once

#include "engine/Graphic.h"

// Cuts sprites to the opaque part of its picture: those that ask for it (Sprite::masking), and,
// with a range, only those above `backOrder` and up to `frontOrder`. Several masks may be at work
// at once; where their ranges meet, they add up.
class SpriteMask : public Component {
  COMPONENT(SpriteMask, Component)

 public:
  Ref<Picture> picture;
  Vec2 size{0};  // in world units; 0: the picture's own

  bool customRange = false;
  SortingLayer sortingLayer = SortingLayer::Default;
  int backOrder = 0, frontOrder = 0;
};
