#pragma once

#include "engine/Component.h"
#include "protocol/MessageTypes.h"

class Animator;
class Button;
class Text;

// The garden's watering button: a countdown, then it shines until somebody waters. The server says
// when, and pays.
class WateringPanel : public Component {
  COMPONENT(WateringPanel, Component)

 private:
  void Validate() const override;
  void OnStart() override;
  void Update() override;

  void WaitFor(int seconds);
  void Water();
  void OnWateringUsed(const messages::WateringUseResponse& answer);
  void ShowWateringPopup();

  Ref<Animator> animator;
  Ref<Button> button;
  Ref<Text> timeText;
  Ref<Template> wateringCan;
  Ref<SceneObject> wateringCanAnchor;

  double wateringTime = -1;  // real time since the start; below 0 as long as nobody knows
  bool isWateringShining = false;
  bool isAsking = false;
};
