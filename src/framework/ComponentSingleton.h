#pragma once

#include "engine/App.h"
#include "engine/Component.h"
#include "engine/Log.h"
#include "engine/TypeName.h"
#include "framework/KeepAcrossScenesBehaviour.h"

// A component of which a run has one. The first to be created is it; a second one stays
// unregistered.
template <class T>
class ComponentSingleton : public Component {
 public:
  // Finds it in the scenes, or makes one, when none has registered itself. Null once the game
  // quits.
  static T* get() {
    if (!App::Exists()) return nullptr;
    Slot& slot = App::State<Slot>();
    if (slot.IsShuttingDown) return nullptr;
    if (slot.m_Instance) return slot.m_Instance.Get();

    slot.m_Instance = FindInWorld<T>();
    if (!slot.m_Instance) CreateTemporary(slot);
    if (!slot.m_Instance) return nullptr;

    SceneObject& owner = slot.m_Instance->Owner();
    if (!owner.template Find<KeepAcrossScenesBehaviour>()) owner.Add<KeepAcrossScenesBehaviour>();
    slot.m_Instance->Init();
    return slot.m_Instance.Get();
  }

  static bool isInstance() { return App::Exists() && App::State<Slot>().m_Instance; }

  virtual void Init() {}

 protected:
  void OnCreate() override {
    Slot& slot = App::State<Slot>();
    if (slot.m_Instance) return;
    slot.m_Instance = static_cast<T*>(this);
    Init();
  }

  void OnQuit() override {
    Slot& slot = App::State<Slot>();
    slot.IsShuttingDown = true;
    slot.m_Instance = nullptr;
  }

 private:
  struct Slot {
    Ref<T> m_Instance;
    bool IsShuttingDown = false;
  };

  // It registers itself, and initialises itself, while it is created.
  static void CreateTemporary(Slot& slot) {
    const std::string name = TypeName<T>();
    Log("No instance of " + name + ", a temporary one is created.");
    SceneObject::Create("Temp Instance of " + name).template Add<T>();
    if (!slot.m_Instance) LogError("Problem during the creation of " + name);
  }
};
