#pragma once

#include "engine/Component.h"

class Animator;
class AnimatorVariable;
class Button;
class Vector3Variable;

// The button in the garden that opens the notebook. An exclamation mark tells of tasks, and an
// arrow points at it when a new one has landed there, until it is opened.
class QuestPanel : public Component {
  COMPONENT(QuestPanel, Component)

 public:
  void BumpPanel();  // a new task has landed in the notebook

 private:
  void OnCreate() override;
  void Update() override;
  void OpenNotebook();

  Ref<Button> questButton;
  Ref<Animator> buttonAnimator;
  Ref<SceneObject> exclamationMark;
  Ref<AnimatorVariable> questButtonAnimatorVariable;  // told of the button, and where it lies
  Ref<Vector3Variable> panelPosition;
  bool isPointing = false;
};
