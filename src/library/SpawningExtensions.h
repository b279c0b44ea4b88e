#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/SceneObject.h"

// Copies of one template: those that were given back are used again.
class SpawnerPool {
 public:
  SpawnerPool(std::string poolName, const SceneObject& spawnObj)
      : PoolName(std::move(poolName)), SpawnObj(spawnObj) {}

  SceneObject& Spawn(
      Vec3 position, const Quat& rotation, const std::function<void(SceneObject&)>& onSpawned = {});
  void Despawn(Ref<SceneObject> object);

  std::string PoolName;
  Ref<const SceneObject> SpawnObj;
  std::vector<Ref<SceneObject>> AvailableObjects;  // the one given back last is used first
  std::vector<Ref<SceneObject>> SpawnedObjects;    // all that it ever made
};

// Knows the pools by their names.
class SpawnerBreeder {
 public:
  static SpawnerPool* Get(const std::string& name);
  static SpawnerPool& Create(const std::string& name, const SceneObject& spawnObj);
};

class SpawningExtensions {
 public:
  // An active object from the pool named after the template.
  static SceneObject& Spawn(const SceneObject& spawnObj, Vec3 position, const Quat& rotation);
};
