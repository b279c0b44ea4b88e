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

  // Everybody asks for managers all the time: each type remembers its answer until others register.
  struct Registrations {
    int count = 0;
  };
  template <class T>
  struct Answer {
    Ref<Manager> manager;
    T* as = nullptr;
    int registrations = 0;
  };
};

template <class T>
T* ManagersContainer::GetManager() {
  Answer<T>& answer = App::State<Answer<T>>();
  const int registrations = App::State<Registrations>().count;
  if (answer.registrations != registrations) {
    answer = {nullptr, nullptr, registrations};
    const auto exact = managersDictionary.find(typeid(T));
    if (exact != managersDictionary.end()) answer.manager = exact->second;
    for (size_t i = 0; i < managers.size() && !answer.manager; ++i) {
      if (dynamic_cast<T*>(managers[i].Get())) answer.manager = managers[i];
    }
    answer.as = dynamic_cast<T*>(answer.manager.Get());
  }
  return answer.manager ? answer.as : nullptr;
}
