#pragma once

#include <string>
#include <vector>

#include "engine/Content.h"

// How high its plants stand.
enum class WateringParticleSystemShape { Flat, Medium, High };
NAMES(WateringParticleSystemShape, Flat, Medium, High)

// One of the gardens of the story. Its layout comes with the game, or in a bundle that has its id.
class GardenConfig : public Asset {
  COMPONENT(GardenConfig, Asset)

 public:
  void Validate() const override;
  Ref<Template> GetTemplate() const;  // null while its bundle isn't here

  std::string id;
  Ref<Template> gardenTemplate;
  std::string templateName;  // in the bundle, where there is no gardenTemplate
  WateringParticleSystemShape particleSystemShape = WateringParticleSystemShape::Medium;
  std::vector<Ref<Template>> characters;  // who lives there
};
