/*
 * Checks the settings of a garden and finds its template, from a direct reference or else from the
 * bundle named after its id.
 */
#include "story/garden/GardenConfig.h"

#include <algorithm>
#include <stdexcept>

#include "library/StringExtensions.h"
#include "net/downloads/AssetBundleManager.h"

DESCRIBE(GardenConfig, id, gardenTemplate, templateName, particleSystemShape, characters)
OPTIONAL(GardenConfig, gardenTemplate)

void GardenConfig::Validate() const {
  if (id.empty()) throw std::runtime_error("The id is not provided");
  if (!gardenTemplate && templateName.empty()) {
    throw std::runtime_error("A garden needs a template, or the name of the one in its bundle");
  }
  // GetTemplate uses the id as the name of the bundle, so "garden1" passes and "Garden1" is
  // refused. With a gardenTemplate of its own the spelling doesn't matter.
  if (!gardenTemplate && id != StringExtensions::ToLower(id)) {
    throw std::runtime_error("A garden in a bundle needs an id without capitals, not " + id);
  }
  if (std::ranges::count(characters, nullptr)) {
    throw std::runtime_error("there is a character missing in default characters list");
  }
}

Ref<Template> GardenConfig::GetTemplate() const {
  if (gardenTemplate) return gardenTemplate;
  return AssetBundleManager::instance().GetFileFromBundle<Template>(id, templateName);
}
