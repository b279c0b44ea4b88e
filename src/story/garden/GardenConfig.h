#pragma once

#include <string>

#include "engine/Content.h"

// One of the gardens of the story.
class GardenConfig : public Asset {
  COMPONENT(GardenConfig, Asset)

 public:
  void Validate() const override;

  std::string id;
  Ref<Template> gardenTemplate;
};
