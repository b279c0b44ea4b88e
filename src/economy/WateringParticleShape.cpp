/*
 * Sets the height of the watering particles' shape, from the garden's configuration on creation or
 * by a direct call.
 */
#include "economy/WateringParticleShape.h"

#include <stdexcept>

#include "engine/Particles.h"
#include "story/GardenManager.h"

DESCRIBE(WateringParticleShape, wateringParticleSystem, heights)

void WateringParticleShape::Validate() const {
  if (heights.size() != 3) throw std::runtime_error("There are three heights: flat, medium, high");
}

void WateringParticleShape::OnCreate() {
  const GardenManager* gardens = Manager::Get<GardenManager>();
  // Without a garden or its configuration, the particles keep the shape they have.
  if (gardens && gardens->gardenConfig) SetShape(gardens->gardenConfig->particleSystemShape);
}

void WateringParticleShape::SetShape(WateringParticleSystemShape shape) {
  // The enum's value is the index, so the heights must be listed in the enum's order.
  SetHeight(heights[static_cast<size_t>(shape)]);
}

void WateringParticleShape::SetHeight(float height) {
  if (!wateringParticleSystem) return;
  wateringParticleSystem->shapeOn = true;
  wateringParticleSystem->shapeScale.z = height;
}
