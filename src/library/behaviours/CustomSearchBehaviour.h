#pragma once

#include <functional>
#include <string>

#include "engine/Component.h"

// How a program's own tools search an object for a text, and what they do when they have searched.
class CustomSearchBehaviourAbstractPure {
 public:
  using Search = std::function<void(SceneObject& object, const std::string& text)>;

  virtual ~CustomSearchBehaviourAbstractPure() = default;
  virtual Search GetFunction() = 0;
  virtual std::function<void()> GetLastAction() {
    return [] {};
  }
};

// The same as a component, which content can hang on an object.
class CustomSearchBehaviourAbstract : public Component, public CustomSearchBehaviourAbstractPure {
  COMPONENT(CustomSearchBehaviourAbstract, Component)
};
