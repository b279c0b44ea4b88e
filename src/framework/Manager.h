#pragma once

#include <vector>

#include "engine/Component.h"

// What a look-up has found: a pointer that may be null, and that throws a sentence when it is used
// then.
template <class T>
class Found {
 public:
  Found(T* object) : object(object) {}
  operator T*() const { return object; }
  operator Ref<T>() const { return object; }
  T* operator->() const {
    if (!object) ThrowMissing(typeid(T));
    return object;
  }
  T& operator*() const { return *operator->(); }

 private:
  T* object;
};

// A service that lives for the whole run. It exists for the program because its component stands
// somewhere below the ManagersContainer of the first scene; the order of that tree is the order of
// initialisation.
class Manager : public Component {
  COMPONENT(Manager, Component)

 public:
  // The manager of that type, or the first one that derives from it or implements it. Null when
  // there is none, and from the moment the game quits.
  template <class T>
  static Found<T> Get();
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
Found<T> Manager::Get() {
  ManagersContainer* container = ManagersContainer::get();
  return container ? container->GetManager<T>() : nullptr;
}
