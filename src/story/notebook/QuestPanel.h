#pragma once

#include "engine/Component.h"

class Button;

// The button in the garden that opens the notebook. An exclamation mark tells of tasks.
class QuestPanel : public Component {
  COMPONENT(QuestPanel, Component)

 private:
  void OnCreate() override;
  void Update() override;
  void OpenNotebook();

  Ref<Button> questButton;
  Ref<SceneObject> exclamationMark;
};
