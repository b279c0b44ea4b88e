#include "story/garden/GardenConfig.h"

#include <algorithm>
#include <stdexcept>

DESCRIBE(GardenConfig, id, gardenTemplate, particleSystemShape, characters)

void GardenConfig::Validate() const {
  if (id.empty()) throw std::runtime_error("The id is not provided");
  if (!gardenTemplate) throw std::runtime_error("A garden needs a template");
  if (std::ranges::count(characters, nullptr)) {
    throw std::runtime_error("there is a character missing in default characters list");
  }
}
