#pragma once

#include <map>
#include <string>

#include "engine/Content.h"

// Puts a copy of a template below its object. Another template takes the former copy's place.
class InjectTemplate : public Component {
  COMPONENT(InjectTemplate, Component)

 public:
  SceneObject* GetInstance();  // null without a template

  Ref<Template> injected;

 private:
  void OnStart() override { GetInstance(); }
  void OnDestroy() override;

  Ref<Template> instantiated;
  Ref<SceneObject> instance;
};

// Makes things by number, for instance by the values of an enumeration.
class SceneObjectsSpawner {
 public:
  // Below content/templates, for those that are registered by name.
  explicit SceneObjectsSpawner(std::string directory = "");

  void Register(int key, Ref<Template> spawned);  // each key once
  void Register(int key, const std::string& fileName);
  SceneObject* Spawn(int key, Vec3 position, const Quat& rotation) const;
  Ref<Template> GetTemplate(int key) const;  // null, and an error, for a key that nobody registered

 private:
  std::string directory;
  std::map<int, Ref<Template>> templates;
};
