#pragma once

#include <string>
#include <vector>

#include "engine/Action.h"
#include "engine/Describe.h"

class SceneObject;

// What a scene object is made of: it draws, listens, moves or plays by the rules of the game.
class Component : public Object {
 public:
  static const Type type;
  using Self = Component;
  using Super = Object;
  const Type& GetType() const override { return type; }
  std::string Name() const override;  // "Garden/Pond/Frog:SleepyFrog"

  SceneObject& Owner() const { return *object_; }

  // Components of the same object, below it (parents first, itself included) and above it (itself
  // included). Where there is none, Get throws, Find returns null, and the others a reference that
  // throws when it is used.
  template <class T>
  T& Get() const;
  template <class T>
  T* Find() const;
  template <class T>
  Ref<T> FindBelow(bool inactiveToo = false) const;
  template <class T>
  Ref<T> FindAbove() const;

  // A component that is switched off is not updated; its object stays as it is.
  void SetEnabled(bool on);
  bool IsEnabled() const { return enabled; }
  bool IsRunning() const { return running_; }  // enabled, on an active object

  // A stored call that runs only while this component lives: Do([this] { … }) or Do(&Hub::Close).
  template <class F>
  auto Do(F code) {
    return Doing<F>{*this, std::move(code)};
  }

  void StopRoutines();
  uint32_t RoutineNumber() const { return routineNumber_; }

 protected:
  // Its life, in this order.
  virtual void OnAttach() {}  // it has a parent; again when it or one above it gets another one
  virtual void OnCreate() {}  // all objects of its template or scene exist
  virtual void OnEnable() {}
  virtual void OnStart() {}  // all that is new is enabled, and nothing of it was updated yet
  virtual void FixedUpdate() { fixedUpdates_ = false; }  // these three mean "don't ask again":
  virtual void Update() { updates_ = false; }            // an override never calls them
  virtual void LateUpdate() { lateUpdates_ = false; }
  virtual void OnDisable() {}
  virtual void OnDestroy() {}

  virtual void OnPause(bool paused) {}  // the player has left for another program, or is back
  virtual void OnQuit() {}              // the App ends, nothing is gone yet; also when switched off
  virtual void OnChildrenChanged() {}   // one came, went, moved, or was switched on or off

  // Throws a sentence when content has left it unfit; run when its template is loaded.
  virtual void Validate() const {}

  bool enabled = true;  // as content sets it; later SetEnabled

 private:
  friend class App;
  friend class Content;
  friend class Routines;
  friend class SceneObject;

  template <class F>
  struct Doing {
    Component& owner;
    F code;

    template <class... A>
    operator Callback<A...>() && {
      if constexpr (std::is_member_function_pointer_v<F>) {
        return Bind<A...>(owner, code);
      } else {
        return Callback<A...>(owner, std::move(code));
      }
    }
    template <class... A, class T>
    static Callback<A...> Bind(Component& owner, void (T::*method)(A...)) {
      return Callback<A...>(static_cast<T&>(owner), method);
    }
  };

  SceneObject* object_ = nullptr;
  uint32_t routineNumber_ = 0;  // a routine is over when this has changed since it began
  bool hasRoutines_ = false;    // or had some
  bool listed_ = false, created_ = false, running_ = false, started_ = false, ending_ = false;
  bool fixedUpdates_ = false, updates_ = false, lateUpdates_ = false;  // once it has started
};

#include "engine/SceneObject.h"  // Get, Find and the like need it
