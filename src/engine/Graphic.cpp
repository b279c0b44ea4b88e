/*
 * Gives a graphic a material of its own on demand, and drops that copy when a shared one is set.
 */
#include "engine/Graphic.h"

#include "engine/Camera.h"

DESCRIBE(Graphic, color, material, sortingLayer, order)
OPTIONAL(Graphic, material)
DESCRIBE(DrawScope)
DESCRIBE(DrawGroup, camera, sortingLayer, order, sortsAlone, aboveCameras)
OPTIONAL(DrawGroup, camera)

Material& Graphic::OwnMaterial() {
  // If `material` has been pointed elsewhere since, the old copy no longer counts and a new one is
  // made.
  if (!ownMaterial_ || material.Get() != ownMaterial_.get()) {
    ownMaterial_ = material ? material->Clone() : std::make_unique<Material>();
    material = *ownMaterial_;
  }
  return *ownMaterial_;
}

void Graphic::SetMaterial(Ref<Material> shared) {
  material = shared;
  ownMaterial_.reset();
}
