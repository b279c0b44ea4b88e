/*
 * Keeps ready copies of templates, so that a level can take a card and give it back without
 * building one each time. A change of the active scene fills the pools, GetPooledCard finds a pool
 * by tag and pops a copy from it, and ReturnPooledCard pushes the copy back. Both ways keep the
 * flag isInPool up to date, by which TakenCards tells the copies in play from those that wait.
 */
#include "game/MemoryManager.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Scenes.h"

DESCRIBE(Poolable)
DESCRIBE_RECORD(TemplatePool, initialAmount, expandAmount, templateObject)
DESCRIBE(MemoryManager, pools)

void TemplatePool::Initialize(SceneObject& newHome) {
  home = newHome;
  Allocate(initialAmount);
}

void TemplatePool::Allocate(int amount) {
  for (int i = 0; i < amount; ++i) {
    SceneObject& copy = templateObject->Instantiate(home.Get());
    copy.SetActive(false);
    copy.Get<Poolable>().isInPool = true;
    objects.push_back(copy.Get<Poolable>());
  }
}

SceneObject& TemplatePool::Get() {
  // With an expandAmount of 0 one copy is still made, so back() below doesn't meet an empty list.
  if (objects.empty()) Allocate(std::max(expandAmount, 1));
  const Ref<Poolable> object = objects.back();
  objects.pop_back();
  object->isInPool = false;
  object->ResetPoolable();
  return object->Owner();
}

void TemplatePool::Return(Poolable& object, bool isForgotten) {
  // Sets the flag and reads its old value in one step. A copy listed twice could be handed to two
  // takers.
  if (std::exchange(object.isInPool, true)) return;
  if (!isForgotten) object.Owner().Renew();
  objects.push_back(object);
}

bool TemplatePool::CompareTag(const std::string& tag) const {
  return templateObject->tree->tag == tag;
}

void MemoryManager::Init() {
  App::State<Scenes>().OnActiveChanged(Do(&MemoryManager::OnActiveSceneChanged));
}

void MemoryManager::OnActiveSceneChanged(const std::string&, const std::string&) {
  // The copies stand beside this manager, so they outlive the level that uses them.
  for (TemplatePool& pool : pools) pool.Initialize(Owner());
}

SceneObject* MemoryManager::GetPooledCard(const std::string& tag) {
  for (TemplatePool& pool : pools) {
    if (pool.CompareTag(tag)) return &pool.Get();
  }
  return nullptr;
}

// Cards stay below this manager, wherever they are seen.
std::vector<Ref<SceneObject>> MemoryManager::TakenCards() const {
  std::vector<Ref<SceneObject>> taken;
  for (const auto& object : Owner().Children()) {
    const Poolable* poolable = object->Alive() ? object->Find<Poolable>() : nullptr;
    if (poolable && !poolable->isInPool) taken.push_back(*object);
  }
  return taken;
}

void MemoryManager::ReturnPooledCard(SceneObject& card, bool isForgotten) {
  for (TemplatePool& pool : pools) {
    if (pool.CompareTag(card.tag)) pool.Return(card.Get<Poolable>(), isForgotten);
  }
}
