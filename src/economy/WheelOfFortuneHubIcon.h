#pragma once

#include "engine/Routine.h"

class Animator;
class Button;
class Text;
class Vector3Variable;

// The garden's way to the wheel of fortune: it counts the levels until the next free spin, and
// opens by itself when that has come.
class WheelOfFortuneHubIcon : public Component {
  COMPONENT(WheelOfFortuneHubIcon, Component)

 private:
  void Validate() const override;
  void OnStart() override;
  void Update() override;

  void RefreshText();
  void TryToOpenWheel();
  void OpenWheelPopup();
  Routine OpenFreeWheelCO();

  Ref<Animator> animator;
  Ref<Button> button;
  Ref<Text> wheelSpinText;
  Ref<Vector3Variable> playButtonPosition;
  int shownLevels = -1;
  bool isOpening = false;
};
