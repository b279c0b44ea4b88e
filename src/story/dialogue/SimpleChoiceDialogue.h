#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"

// The answers among which the player chooses.
class SimpleChoiceDialogue : public Component {
  COMPONENT(SimpleChoiceDialogue, Component)

 public:
  // onClick gets the place of the chosen one.
  void SpawnChoices(const std::vector<std::string>& choices, Callback<int> onClick);
  void Clear();

 private:
  Ref<SceneObject> choiceTemplate;  // switched off; each answer is a copy
  Ref<SceneObject> choicesParent;
};
