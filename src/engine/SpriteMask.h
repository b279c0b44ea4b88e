#pragma once

#include "engine/Graphic.h"

// Cuts sprites to the opaque part of its picture: those that ask for it (Sprite::masking), and with
// a range only those above the back order and up to the front order. Several masks may be at work
// at once; a sprite in the ranges of two is seen through either.
class SpriteMask : public Component {
  COMPONENT(SpriteMask, Component)

 public:
  bool Covers(const Graphic& graphic) const;

  Ref<Picture> picture;
  bool customRange = false;
  SortingLayer sortingLayer = SortingLayer::Default;
  int backOrder = 0, frontOrder = 0;
};
