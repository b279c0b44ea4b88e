#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Layer.h"
#include "engine/Math.h"

// A thing in the tree of objects: a name, a place, components and children.
class SceneObject final : public Object {
 public:
  static const Type type;
  using Self = SceneObject;
  const Type& GetType() const override { return type; }
  std::string Name() const override;  // with all above it: "Garden/Pond/Frog"

  explicit SceneObject(std::string name = {}) : name(std::move(name)) {}
  ~SceneObject() override;

  // Without a parent, the new object stands in the active scene.
  static SceneObject& Create(std::string name, SceneObject* parent = nullptr);

  // A copy of a template or of a living object. References inside the tree point into the copy;
  // all of it exists before the first creation step, and all creation steps have run on return.
  SceneObject& Instantiate(SceneObject* parent = nullptr) const;

  // Gone for every reference at once, with its routines and tweens. Its parent still counts it, and
  // its memory stays, until the frame ends. Twice is harmless.
  void Destroy();
  void DestroyAfter(float seconds);
  void DestroyAfterReal(float seconds);  // also while game time stands still

  // Gone for whoever held it, as if destroyed, and ready for another life: for pools. References
  // inside the tree stay whole where the type describes the field; any other is to be found anew,
  // for instance in OnEnable.
  void Renew();

  void KeepAcrossScenes();  // moves it out of its scene, beside the scenes

  // ---- Activity
  void SetActive(bool on);
  bool IsActiveSelf() const { return active_; }
  bool IsActive() const;  // with all objects above it

  // ---- The tree
  enum class Placement { KeepLocal, KeepWorld };
  // Null puts it into the active scene.
  void SetParent(SceneObject* parent, Placement placement = Placement::KeepLocal);
  SceneObject* Parent() const { return parent_; }
  int ChildCount() const { return static_cast<int>(children_.size()); }
  SceneObject& Child(int index) const { return *children_.at(index); }
  std::span<const std::unique_ptr<SceneObject>> Children() const { return children_; }
  int SiblingIndex() const;
  void SetSiblingIndex(int index);  // clamped to the children there are
  void SetAsLastSibling();
  Ref<SceneObject> At(std::string_view path);       // "Body/Label", "../Icon"; it may be missing
  bool IsBelow(const SceneObject& ancestor) const;  // or the same

  // ---- Components
  Component& Add(const Type& type);
  template <class T>
  T& Add() {
    return static_cast<T&>(Add(T::type));
  }
  void Remove(Component& component);  // destroys it; its memory stays until the frame ends
  std::span<const std::unique_ptr<Component>> Components() const { return components_; }

  template <class T>
  T* Find() const;
  template <class T>
  T& Get() const {
    if (T* component = Find<T>()) return *component;
    ThrowNoComponent(typeid(T));
  }
  template <class T>
  Ref<T> FindBelow(bool inactiveToo = false) const;  // this object first, then depth first
  template <class T>
  std::vector<Ref<T>> FindAllBelow(bool inactiveToo = false) const;
  template <class T>
  Ref<T> FindAbove() const;  // this object first

  // ---- Its place. Angles are in degrees.
  Vec3 position{0}, scale{1};  // seen from the parent
  Quat rotation{1, 0, 0, 0};

  Vec3 Angles() const { return ToEuler(rotation); }
  void SetAngles(Vec3 degrees) { rotation = FromEuler(degrees); }
  Mat4 LocalMatrix() const;
  Mat4 WorldMatrix() const;
  Vec3 WorldPosition() const;
  void SetWorldPosition(Vec3 position);
  Quat WorldRotation() const;
  void SetWorldRotation(const Quat& rotation);
  Vec3 WorldAngles() const { return ToEuler(WorldRotation()); }
  void SetWorldAngles(Vec3 degrees) { SetWorldRotation(FromEuler(degrees)); }
  Vec3 WorldScale() const;  // exact as long as no turned object is stretched
  Vec3 ToWorld(Vec3 local) const;
  Vec3 ToLocal(Vec3 world) const;

  std::string name;
  std::string tag;
  Layer layer = Layer::Default;

 private:
  friend class App;
  friend class Component;
  friend class Content;
  friend class Scenes;

  [[noreturn]] void ThrowNoComponent(const std::type_info& type) const;
  template <class T>
  void CollectBelow(bool inactiveToo, std::vector<Ref<T>>& found) const;

  std::unique_ptr<SceneObject> CopyTree() const;
  static std::unique_ptr<SceneObject> CopyShape(const SceneObject& from);
  static void CopyTreeFields(const SceneObject& from, SceneObject& to);
  void UnlinkCopies() const;
  SceneObject& Adopt(std::unique_ptr<SceneObject> child);
  std::unique_ptr<SceneObject> Leave();
  void TellAttached();
  void TellChildrenChanged();
  void Wake();
  void WakeComponent(Component& component);
  void Sleep();
  void TakeLastSteps();
  static void TakeLastStepsOf(Component& component);
  void End();

  template <class F>
  void ForAll(F&& code) {
    code(*this);
    for (size_t i = 0; i < children_.size(); ++i) children_[i]->ForAll(code);
  }
  template <class F>
  void ForChildrenLeft(F isLeft, void (SceneObject::*step)());

  SceneObject* parent_ = nullptr;
  bool active_ = true;
  bool awake_ = false;   // it lies in a running scene, and all above it are active
  bool ending_ = false;  // it takes its last steps: nothing wakes or moves it any more
  bool ended_ = false;   // it and all below it have taken them
  std::vector<std::unique_ptr<Component>> components_;
  std::vector<std::unique_ptr<SceneObject>> children_;
};

// ---- All objects of the running scenes, by what they are. Active ones only, unless asked.
SceneObject* FindObject(std::string_view name, bool inactiveToo = false);
std::vector<Ref<SceneObject>> FindObjects(std::string_view name);  // inactive ones, too
SceneObject* FindTagged(std::string_view tag);
SceneObject& WorldRoot();
template <class T>
Ref<T> FindInWorld(bool inactiveToo = false) {
  return WorldRoot().FindBelow<T>(inactiveToo);
}
template <class T>
std::vector<Ref<T>> FindAllInWorld(bool inactiveToo = false) {
  return WorldRoot().FindAllBelow<T>(inactiveToo);
}

// ---- Implementation of the templates

template <class T>
T* SceneObject::Find() const {
  for (const auto& component : components_) {
    if (!component->Alive()) continue;
    if constexpr (requires { typename T::Self; }) {
      static_assert(std::is_same_v<typename T::Self, T>, "this class lacks its COMPONENT line");
      if (component->GetType().Is(T::type)) return static_cast<T*>(component.get());
    } else {
      if (T* found = dynamic_cast<T*>(component.get())) return found;  // an interface
    }
  }
  return nullptr;
}

template <class T>
Ref<T> SceneObject::FindBelow(bool inactiveToo) const {
  if (!Alive() || !(active_ || inactiveToo)) return {};
  if (T* found = Find<T>()) return found;
  for (const auto& child : children_) {
    if (const Ref<T> found = child->FindBelow<T>(inactiveToo)) return found;
  }
  return {};
}

template <class T>
std::vector<Ref<T>> SceneObject::FindAllBelow(bool inactiveToo) const {
  std::vector<Ref<T>> found;
  CollectBelow(inactiveToo, found);
  return found;
}

template <class T>
void SceneObject::CollectBelow(bool inactiveToo, std::vector<Ref<T>>& found) const {
  if (!Alive() || !(active_ || inactiveToo)) return;
  for (const auto& component : components_) {
    if (!component->Alive()) continue;
    if constexpr (requires { typename T::Self; }) {
      if (component->GetType().Is(T::type)) found.push_back(static_cast<T*>(component.get()));
    } else {
      if (T* one = dynamic_cast<T*>(component.get())) found.push_back(one);
    }
  }
  for (const auto& child : children_) child->CollectBelow(inactiveToo, found);
}

template <class T>
Ref<T> SceneObject::FindAbove() const {
  for (const SceneObject* object = this; object; object = object->parent_) {
    if (T* found = object->Find<T>()) return found;
  }
  return {};
}

template <class T>
T& Component::Get() const {
  return object_->Get<T>();
}
template <class T>
T* Component::Find() const {
  return object_->Find<T>();
}
template <class T>
Ref<T> Component::FindBelow(bool inactiveToo) const {
  return object_->FindBelow<T>(inactiveToo);
}
template <class T>
Ref<T> Component::FindAbove() const {
  return object_->FindAbove<T>();
}
