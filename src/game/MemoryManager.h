#pragma once

#include <string>
#include <vector>

#include "engine/Content.h"
#include "framework/Manager.h"

// What objects of a pool carry.
class Poolable : public Component {
  COMPONENT(Poolable, Component)

 public:
  virtual void ResetPoolable() = 0;  // each time it is taken out

  bool isInPool = false;
};

// Ready copies of one template. Whoever takes one gets the last that came back.
class TemplatePool {
 public:
  RECORD(TemplatePool)

  void Initialize(SceneObject& home);  // adds the first copies, where they stay between levels
  void Allocate(int amount);
  SceneObject& Get();
  void Return(Poolable& object, bool isForgotten);  // a second time it stays in the pool once
  bool CompareTag(const std::string& tag) const;

  int initialAmount = 0;
  int expandAmount = 1;  // copies made when the pool has run dry
  Ref<Template> templateObject;

 private:
  Ref<SceneObject> home;
  std::vector<Ref<Poolable>> objects;
};

// The pools of cards and other pieces that come and go with the levels, found by their tag.
class MemoryManager : public Manager {
  COMPONENT(MemoryManager, Manager)

 public:
  void Init() override;
  SceneObject* GetPooledCard(const std::string& tag);  // null when no pool has that tag
  std::vector<Ref<SceneObject>> TakenCards() const;
  // Whoever still holds the card finds it missing. `isForgotten` says that nobody does, which is
  // quicker.
  void ReturnPooledCard(SceneObject& card, bool isForgotten = false);

 private:
  void OnActiveSceneChanged(const std::string& former, const std::string& active);

  std::vector<TemplatePool> pools;
};
