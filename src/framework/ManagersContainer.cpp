/*
 * Collects the managers below its object, a parent before its children, and initialises them in
 * that order. Init rebuilds the list and the dictionary, checks each manager's dependencies just
 * before its start, then counts the session and tells the listeners. Look-ups by Type search the
 * list each time; those by template keep their answer until the registration count changes, so
 * whatever alters the list must raise that count.
 */
#include "framework/ManagersContainer.h"

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/TypeName.h"
#include "framework/BuildKind.h"
#include "framework/DeveloperWarning.h"
#include "framework/Manager.h"
#include "framework/PlayerId.h"

DESCRIBE(Manager)
DESCRIBE(ManagersContainer, debugInEditor, debugAfterBuild)

Manager* Manager::Get(const Type& managerType) {
  ManagersContainer* container = ManagersContainer::get();
  return container ? container->GetManager(managerType) : nullptr;
}

void ManagersContainer::OnCreate() {
  // This has to be asked before the base class registers this object, or the first container would
  // count as a duplicate too. The base then leaves a second one without Init.
  if (isInstance()) DeveloperWarning::get()->DuplicatedManagersContainer();
  ComponentSingleton::OnCreate();
}

void ManagersContainer::Init() {
  // Init can run twice on one container: when get() creates it, OnCreate calls Init and get()
  // calls it again.
  managers.clear();
  managersDictionary.clear();
  // Makes remembered answers stale even if no manager is found below.
  ++App::State<Registrations>().count;
  GetInSceneManagers(Owner(), false);

  std::vector<const Type*> initialised;
  // Works on a copy, because a manager's Init may append others and so grow the list. Those are
  // not initialised by this loop.
  for (const Ref<Manager>& manager : std::vector(managers)) {
    // Stands outside the try block, so an unmet dependency ends the start in a developer's run
    // too.
    CheckDependencies(*manager, initialised);
    const std::string name(manager->GetType().name);
    const std::string line = "Initializing " + name + " " + std::to_string(App::Current().realNow);
    if (isDebugBuild && debugInEditor) {
      Log(line);
      try {
        manager->Init();
      } catch (const std::exception& error) {
        LogError("Error while initializing " + name + ":\n" + error.what());
      }
    } else {
      if (debugAfterBuild) LogWarning(line);
      manager->Init();
    }
    // Also reached after a failure that was only logged, so managers that depend on this one still
    // start.
    initialised.push_back(&manager->GetType());
  }

  // Comes after the loop: while managers initialise, GetSessionNo still gives the number of the
  // previous session.
  PlayerSession::IncrementSessionNo();
  for (const Action& listener : std::vector(managersInitialized)) listener();
}

// Also managers on inactive objects count; one on the container's own object does not.
void ManagersContainer::GetInSceneManagers(SceneObject& object, bool selfCheck) {
  if (selfCheck) {
    for (const auto& component : object.Components()) {
      auto* manager = dynamic_cast<Manager*>(component.get());
      if (manager && manager->Alive()) Register(*manager);
    }
  }
  for (const auto& child : object.Children()) {
    if (child->Alive()) GetInSceneManagers(*child, true);
  }
}

void ManagersContainer::Register(Manager& manager) {
  // The key is the object's concrete class, so two different classes derived from one base may
  // stand side by side, but not two of the same class.
  if (!managersDictionary.emplace(typeid(manager), manager).second) {
    throw std::runtime_error(
        "Duplicated manager type in managers tree! --> " + std::string(manager.GetType().name));
  }
  managers.push_back(manager);
  ++App::State<Registrations>().count;
}

void ManagersContainer::CheckDependencies(
    Manager& manager, const std::vector<const Type*>& initialised) const {
  for (const Type* needed : manager.GetDependencies()) {
    // A derived type serves as well. If A needs B and the tree has A before B, B is not in the
    // list yet and A's check throws.
    const auto serves = [needed](const Type* type) { return type->Is(*needed); };
    if (std::ranges::any_of(initialised, serves)) continue;
    throw std::runtime_error("Manager type " + std::string(manager.GetType().name) +
                             " needs manager " + std::string(needed->name) +
                             " to be initialized first!\nReorder the scene tree so that the " +
                             "dependencies are met.");
  }
}

Manager* ManagersContainer::GetManager(const Type& managerType) {
  // An exact match wins even if a derived manager stands earlier in the tree; among derived ones
  // the first is taken.
  const auto exact = std::ranges::find_if(managers,
      [&](const Ref<Manager>& manager) { return manager && &manager->GetType() == &managerType; });
  if (exact != managers.end()) return exact->Get();
  const auto derived = std::ranges::find_if(managers,
      [&](const Ref<Manager>& manager) { return manager && manager->GetType().Is(managerType); });
  return derived == managers.end() ? nullptr : derived->Get();
}

Manager* ManagersContainer::AppendIfNotPresent(
    const Type& type, std::type_index index, std::vector<Ref<Manager>>& added, int siblingIndex) {
  // Only the very same class counts as present, not one derived from it.
  if (managersDictionary.contains(index)) return nullptr;
  SceneObject& object = SceneObject::Create(std::string(type.name), &Owner());
  object.SetSiblingIndex(siblingIndex);
  auto& manager = static_cast<Manager&>(object.Add(type));
  // Goes to the end of the list whatever the sibling index is: with index 0 it is first in the
  // tree but last here, until Init collects anew.
  Register(manager);
  added.push_back(manager);
  return &manager;
}
