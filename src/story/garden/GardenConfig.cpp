#include "story/garden/GardenConfig.h"

#include <stdexcept>

DESCRIBE(GardenConfig, id, gardenTemplate, particleSystemShape)

void GardenConfig::Validate() const {
  if (id.empty()) throw std::runtime_error("The id is not provided");
  if (!gardenTemplate) throw std::runtime_error("A garden needs a template");
}
