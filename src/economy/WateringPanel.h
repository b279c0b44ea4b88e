#pragma once

#include "engine/Component.h"
#include "engine/Hold.h"
#include "protocol/MessageTypes.h"

class Animator;
class Button;
class GameEvent;
class Template;
class Text;
class TutorialObject;
class Vector3Variable;

// The garden's watering button: a countdown, then it shines until somebody waters. It is there when
// the server has said when, and for new players when its tutorial shows it to them.
class WateringPanel : public Component {
  COMPONENT(WateringPanel, Component)

 public:
  void EnableWateringButton();
  void Water();

 private:
  void Validate() const override;
  void OnStart() override;
  void Update() override;

  void OnWateringTimeResponse(const messages::WateringWaitTimeResponse& answer);
  void Show(bool on);
  void WaitFor(int seconds);
  void OnClick();
  void TellReady();
  void OnWateringUsed(const messages::WateringUseResponse& answer);
  void ShowWateringPopup();

  Ref<Animator> animator;
  Ref<Button> button;
  Ref<Text> timeText;
  Ref<Template> wateringCan;
  Ref<SceneObject> wateringCanAnchor;

  Ref<TutorialObject> connectedTutorial;
  Ref<GameEvent> wateringEvent;  // the garden can be watered, and the player sees it
  Ref<Vector3Variable> wateringButtonPosition;

  double wateringTime = -1;  // by App::Clock; below 0 as long as nobody knows
  bool isWateringShining = false;
  Hold asking;           // until the server has answered
  Ref<SceneObject> can;  // while it pours
};
