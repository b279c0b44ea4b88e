#pragma once

#include <vector>

#include "story/garden/GardenConfig.h"

class Particles;

// What a watering leaves on the plants lies as high as they stand in this garden. The particles'
// object is turned so that their z is the height.
class WateringParticleShape : public Component {
  COMPONENT(WateringParticleShape, Component)

 public:
  void SetShape(WateringParticleSystemShape shape);
  void SetHeight(float height);

 private:
  void OnCreate() override;
  void Validate() const override;

  Ref<Particles> wateringParticleSystem;
  std::vector<float> heights;  // of the three shapes
};
