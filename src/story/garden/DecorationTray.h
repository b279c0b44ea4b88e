#pragma once

#include <vector>

#include "engine/Component.h"

class Animator;
class Button;
class RuntimeGardenElement;
class Template;

// The looks of a thing on seed packets, among which the player chooses.
class DecorationTray : public Component {
  COMPONENT(DecorationTray, Component)

 public:
  // Shows those looks; `chosen` is one of them. onPick gets the look whose packet was tapped.
  void Offer(const RuntimeGardenElement& element, const std::vector<int>& looks, int chosen,
      Callback<int> onPick);
  void StopOffering();  // the choice is made: a late finger changes nothing any more

  Ref<Button> acceptButton, cancelButton;

 private:
  void SetButtonPressed(Ref<Animator> packet);

  Ref<SceneObject> buttonParent;
  Ref<Template> decorationButtonTemplate;
  Ref<Animator> activeButton;
};
