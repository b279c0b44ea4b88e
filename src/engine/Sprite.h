#pragma once

#include "engine/Graphic.h"

// A picture that stands in the world: a quad with two sides around the picture's pivot. What is
// seen of a card that turns over is the nearer of two sprites, its face and its back.
class Sprite : public Graphic {
  COMPONENT(Sprite, Graphic)

 public:
  void Draw(DrawList& list) override;
  Rect Bounds() const;  // in the object's own space

  Ref<Picture> picture;  // null: nothing is drawn
  bool flipX = false, flipY = false;
  Vec2 size{0};  // in world units; 0: the picture's own. A sliced picture keeps its borders

  // Whether sprite masks count for it, and which side of them is seen.
  enum class Masking { None, VisibleInside, VisibleOutside };
  Masking masking = Masking::None;
};
NAMES(Sprite::Masking, None, VisibleInside, VisibleOutside)
