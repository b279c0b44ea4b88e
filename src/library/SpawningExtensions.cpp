/*
 * Lends copies of templates from pools in the app's state, one for each name. Spawn takes a
 * waiting copy or makes a new one, and Despawn switches it off and puts it back.
 */
#include "library/SpawningExtensions.h"

#include <algorithm>
#include <map>

#include "engine/App.h"

namespace {

// A map doesn't move its entries, so pools handed out by Get and Create stay valid while others
// are added.
struct SpawnPoolDict {
  std::map<std::string, SpawnerPool> pools;
};

}  // namespace

SceneObject& SpawnerPool::Spawn(
    Vec3 position, const Quat& rotation, const std::function<void(SceneObject&)>& onSpawned) {
  Ref<SceneObject> object;
  while (!object && !AvailableObjects.empty()) {  // some may have gone with their scene
    object = AvailableObjects.back();
    AvailableObjects.pop_back();
  }
  if (!object) {
    object = SpawnObj->Instantiate();
    object->name = PoolName + " (" + std::to_string(SpawnedObjects.size()) + ")";
    SpawnedObjects.push_back(object);
  }
  object->SetWorldPosition(position);
  object->SetWorldRotation(rotation);
  // Comes after the placing, so that a reused copy doesn't wake at its old place.
  object->SetActive(true);
  if (onSpawned) onSpawned(*object);
  return *object;
}

void SpawnerPool::Despawn(Ref<SceneObject> object) {
  // Returned twice, an object would be lent to two users at once.
  if (!object || std::ranges::find(AvailableObjects, object) != AvailableObjects.end()) return;
  AvailableObjects.push_back(object);
  object->SetActive(false);
}

SpawnerPool* SpawnerBreeder::Get(const std::string& name) {
  auto& pools = App::State<SpawnPoolDict>().pools;
  const auto pool = pools.find(name);
  return pool == pools.end() ? nullptr : &pool->second;
}

SpawnerPool& SpawnerBreeder::Create(const std::string& name, const SceneObject& spawnObj) {
  return App::State<SpawnPoolDict>().pools.try_emplace(name, name, spawnObj).first->second;
}

SceneObject& SpawningExtensions::Spawn(
    const SceneObject& spawnObj, Vec3 position, const Quat& rotation) {
  return SpawnerBreeder::Create(spawnObj.name, spawnObj).Spawn(position, rotation);
}
