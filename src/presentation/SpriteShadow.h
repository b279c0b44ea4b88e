#pragma once

#include "engine/Component.h"

class Sprite;

// The shadow of a card on what lies below it. The higher the card flies, the farther away and the
// larger it is. It grows and shrinks with the card, and goes with it.
class SpriteShadow : public Component {
  COMPONENT(SpriteShadow, Component)

 public:
  void SetShadowActive(bool);  // shown while isShadowActive holds, and the card can be seen
  void SetZBase(float z) { zBase = z; }
  void ResetShadow();
  Sprite* renderer() const;

  bool isShadowActive = true;
  bool onlyWhenMoving = false;  // at rest it lies straight under the card

 private:
  void OnCreate() override;
  void Update() override;
  void LateUpdate() override;

  Ref<Sprite> shadowRenderer;
  Ref<SceneObject> casterTransform;  // turns with the card, so a card seen from its edge has none
  float maxShadowDistance = 10;      // height at which offset and scale are largest
  Vec2 minOffset{0}, maxOffset{0};
  Vec3 minScale{1}, maxScale{1};
  Color shadowColor;  // as the template has it
  float zBase = 0;    // depth of the card's place
  float shadownZoffset = 0;
  Vec3 lastPosition{0};
};
