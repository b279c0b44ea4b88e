#pragma once

#include <functional>

#include "engine/SceneObject.h"

// Copies what components describe, by the fields' names. References go on pointing where they did.
class CopyComponents {
 public:
  // Each component goes to its like on the other object, which is added when it has none.
  using Filter = std::function<bool(const Component&)>;
  static void CopySceneObjectComponents(
      const SceneObject& copyFrom, SceneObject& copyTo, const Filter& filter = {});
  static Component& CopyComponent(const Component& source, SceneObject& destination);

  // The fields that both have, by name and kind; the two needn't be of one type.
  static void CopyFields(const Component& copyFrom, Component& copyTo);

  // What the type itself describes, without its bases. Null, and nothing happens, when the two are
  // of different types.
  template <class T>
  static T* GetCopyOf(T& comp, const Component& other) {
    return CopyOwnFields(other, comp) ? &comp : nullptr;
  }
  template <class T>
  static T* AddComponent(SceneObject& object, const T& toAdd) {
    return GetCopyOf(object.Add<T>(), toAdd);
  }

 private:
  static bool CopyOwnFields(const Component& from, Component& to);
};
