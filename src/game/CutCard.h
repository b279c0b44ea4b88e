#pragma once

#include "engine/Component.h"

class BoardCard;
class Sprite;
class SpriteMask;

// A card that the scissors have cut: two halves that fall apart. Each is the whole card, of which a
// mask shows what lies on its side of the cut.
class CutCard : public Component {
  COMPONENT(CutCard, Component)

 public:
  struct Half {
    RECORD(Half)

    Ref<SceneObject> part;  // what falls
    Ref<SceneObject> mask;  // is turned along the cut
    Ref<SpriteMask> spriteMask;
    Ref<Sprite> frontRenderer, backRenderer, shadowRenderer;
  };

  // Through a point in the world. The object is gone when both halves have fallen.
  void Cut(Vec2 direction, Vec3 position, BoardCard& card);

 private:
  void Prepare(const Half& half, int order, float angle, Vec3 place, const BoardCard& card);

  Half part1, part2;  // to the left of the cut, and to its right
};
