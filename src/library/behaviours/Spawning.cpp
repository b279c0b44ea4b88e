/*
 * Makes objects from templates in two ways. InjectTemplate holds a single copy below its own
 * object and swaps it when GetInstance notices that another template is wanted.
 * SceneObjectsSpawner looks templates up by number, so they have to be registered before Spawn,
 * which makes a new object at each call.
 */
#include "library/behaviours/Spawning.h"

#include <stdexcept>

#include "engine/App.h"
#include "engine/Log.h"
#include "library/SpawningExtensions.h"

DESCRIBE(InjectTemplate, injected)
OPTIONAL(InjectTemplate, injected)

SceneObject* InjectTemplate::GetInstance() {
  // A changed `injected` takes effect at the next call, not at once. Until then the former copy
  // stays.
  if (injected != instantiated) {
    if (instance) instance->Destroy();
    instance = injected ? &injected->Instantiate(&Owner()) : nullptr;
    instantiated = injected;
  }
  return instance.Get();
}

void InjectTemplate::OnDestroy() {
  if (instance) instance->Destroy();
}

// Trailing slashes are cut because Register adds one: "cards//" and "deck" become "cards/deck".
// The body needs `this->`, for the parameter of the same name has been moved from.
SceneObjectsSpawner::SceneObjectsSpawner(std::string directory) : directory(std::move(directory)) {
  while (this->directory.ends_with('/')) this->directory.pop_back();
}

void SceneObjectsSpawner::Register(int key, Ref<Template> spawned) {
  if (!templates.emplace(key, spawned).second) {
    throw std::invalid_argument("There is a template for " + std::to_string(key) + " already");
  }
}

void SceneObjectsSpawner::Register(int key, const std::string& fileName) {
  Register(key, App::State<Content>().Get<Template>(directory + "/" + fileName));
}

SceneObject* SceneObjectsSpawner::Spawn(int key, Vec3 position, const Quat& rotation) const {
  const Ref<Template> spawned = GetTemplate(key);
  // An unknown number gives null, after GetTemplate has logged the error, so callers must check.
  return spawned ? &SpawningExtensions::Spawn(*spawned->tree, position, rotation) : nullptr;
}

Ref<Template> SceneObjectsSpawner::GetTemplate(int key) const {
  const auto found = templates.find(key);
  if (found != templates.end()) return found->second;
  LogError("There is no template for " + std::to_string(key));
  return nullptr;
}
