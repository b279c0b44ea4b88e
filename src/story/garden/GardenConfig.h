#pragma once

#include <string>
#include <vector>

#include "engine/Content.h"

// How high its plants stand.
enum class WateringParticleSystemShape { Flat, Medium, High };
NAMES(WateringParticleSystemShape, Flat, Medium, High)

// One of the gardens of the story.
class GardenConfig : public Asset {
  COMPONENT(GardenConfig, Asset)

 public:
  void Validate() const override;

  std::string id;
  Ref<Template> gardenTemplate;
  WateringParticleSystemShape particleSystemShape = WateringParticleSystemShape::Medium;
  std::vector<Ref<Template>> characters;  // who lives there
};
