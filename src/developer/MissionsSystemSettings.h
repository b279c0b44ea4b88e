#pragma once

#include "engine/Component.h"

class Button;
class InputField;

// Changes how far the player is with his mission.
class MissionsSystemSettings : public Component {
  COMPONENT(MissionsSystemSettings, Component)

 public:
  void Init();

 private:
  void ApplyProgress();
  void ResetProgress();
  void FinishCurrent();

  Ref<Button> applyProgress, resetProgress, finishCurrent;
  Ref<InputField> inputProgress;
};
