#pragma once

#include <typeindex>
#include <vector>

#include "engine/Component.h"

// A service that lives for the whole run. It exists for the program because its component stands
// somewhere below the ManagersContainer of the first scene; the order of that tree is the order of
// initialisation.
class Manager : public Component {
  COMPONENT(Manager, Component)

 public:
  // The manager of that type, or the first one that derives from it or implements it. Null when
  // there is none, and from the moment the game quits.
  template <class T>
  static T* Get();
  static Manager* Get(const Type& managerType);
  template <class T>
  static bool Contains() {
    return Get<T>();
  }

  virtual std::vector<const Type*> GetDependencies() { return {}; }  // to be initialised before it
  virtual void Init() = 0;
  virtual void OnConsentSpecified(bool consentAquired) {}
};

#include "framework/ManagersContainer.h"

template <class T>
T* Manager::Get() {
  ManagersContainer* container = ManagersContainer::get();
  return container ? container->GetManager<T>() : nullptr;
}
