/*
 * Keeps a shadow under its caster, frame by frame. Update decides whether it is shown; LateUpdate
 * derives a height from the caster's depth, and from that the shadow's place and size. Both depth
 * offset and colour are read in OnCreate, before anything changes them.
 */
#include "presentation/SpriteShadow.h"

#include <algorithm>

#include "engine/Sprite.h"

DESCRIBE(SpriteShadow, shadowRenderer, casterTransform, maxShadowDistance, minOffset, maxOffset,
    minScale, maxScale, onlyWhenMoving)

void SpriteShadow::OnCreate() {
  shadownZoffset = shadowRenderer->Owner().position.z;
  shadowColor = shadowRenderer->color;
}

void SpriteShadow::ResetShadow() {
  isShadowActive = true;
  shadowRenderer->color = shadowColor;
}

Sprite* SpriteShadow::renderer() const { return shadowRenderer.Get(); }

void SpriteShadow::SetShadowActive(bool) {
  shadowRenderer->Owner().SetActive(isShadowActive && casterTransform->IsActive());
}

void SpriteShadow::Update() { SetShadowActive(isShadowActive); }

void SpriteShadow::LateUpdate() {
  const Vec3 caster = casterTransform->WorldPosition();
  const bool isResting = onlyWhenMoving && caster == lastPosition;
  lastPosition = caster;
  // A smaller z is higher: with zBase 0, z -5 and a maxShadowDistance of 10 the height is 0.5.
  const float height =
      isResting ? 0 : std::clamp((zBase - caster.z) / maxShadowDistance, 0.0f, 1.0f);
  const Vec2 offset = isResting ? Vec2(0) : glm::mix(minOffset, maxOffset, height);

  SceneObject& shadow = shadowRenderer->Owner();
  shadow.SetWorldPosition(caster + Vec3(offset, shadownZoffset));
  shadow.SetWorldRotation(casterTransform->WorldRotation());
  // The shadow's scale is relative to its parent, so the parent's world scale is divided out.
  const Vec3 size = casterTransform->WorldScale() / shadow.Parent()->WorldScale();
  shadow.scale = size * glm::mix(minScale, maxScale, height);
}
