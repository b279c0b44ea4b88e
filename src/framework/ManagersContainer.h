#pragma once

#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/Component.h"
#include "framework/ComponentSingleton.h"

class Manager;

// Finds all managers below its object, initialises them in tree order, and answers who asks for
// one.
class ManagersContainer : public ComponentSingleton<ManagersContainer> {
  COMPONENT(ManagersContainer, ComponentSingleton<ManagersContainer>)

 public:
  void Init() override;

  template <class T>
  T* GetManager();
  Manager* GetManager(const Type& managerType);
  template <class T>
  bool ContainsManager() {
    return GetManager<T>();
  }
  const std::vector<Ref<Manager>>& GetManagers() const { return managers; }  // in tree order

  virtual std::vector<Ref<Manager>> AppendDefaultManagers() { return {}; }

  // A new T below this object, unless there is one already (then null). It is not initialised.
  template <class T>
  T* AppendIfNotPresent(std::vector<Ref<Manager>>& added, int siblingIndex) {
    return static_cast<T*>(AppendIfNotPresent(T::type, typeid(T), added, siblingIndex));
  }

  // Log each start: in a developer's run, which also goes on after a failing one, and in others.
  bool debugInEditor = false;
  bool debugAfterBuild = false;
  std::vector<Action> managersInitialized;

 private:
  void OnCreate() override;
  void GetInSceneManagers(SceneObject& object, bool selfCheck);
  void CheckDependencies(Manager& manager, const std::vector<const Type*>& initialised) const;
  void Register(Manager& manager);
  Manager* AppendIfNotPresent(
      const Type& type, std::type_index index, std::vector<Ref<Manager>>& added, int siblingIndex);

  std::vector<Ref<Manager>> managers;
  std::unordered_map<std::type_index, Ref<Manager>> managersDictionary;

  // Who has answered for a base type or an interface answers for the rest of the run.
  std::unordered_map<std::type_index, Ref<Manager>> abstractManagersCache;
};

template <class T>
T* ManagersContainer::GetManager() {
  const std::type_index wanted = typeid(T);
  if constexpr (std::is_base_of_v<Manager, T>) {
    const auto exact = managersDictionary.find(wanted);
    if (exact != managersDictionary.end()) return static_cast<T*>(exact->second.Get());
  }
  const auto known = abstractManagersCache.find(wanted);
  if (known != abstractManagersCache.end()) return dynamic_cast<T*>(known->second.Get());
  for (const Ref<Manager>& manager : managers) {
    T* found = dynamic_cast<T*>(manager.Get());
    if (!found) continue;
    abstractManagersCache[wanted] = manager;
    return found;
  }
  return nullptr;
}
