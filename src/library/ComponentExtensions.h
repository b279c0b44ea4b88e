#pragma once

#include <functional>

#include "engine/Component.h"
#include "engine/Timer.h"

class ComponentExtensions {
 public:
  // After that many seconds of game time, unless the component has gone by then.
  static Timer Invoke(Component& component, Action theDelegate, float time) {
    return After(time, component.Do([theDelegate] { theDelegate(); }));
  }

  // On the object itself, then on all below it, parents first, inactive ones too.
  static void RunActionOnMeAndChildren(
      SceneObject& object, const std::function<void(SceneObject&)>& action) {
    action(object);
    for (int i = 0; i < object.ChildCount(); ++i) {
      RunActionOnMeAndChildren(object.Child(i), action);
    }
  }
};
