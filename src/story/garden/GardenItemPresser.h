#pragma once

#include "engine/Button.h"
#include "engine/Timer.h"

class RuntimeGardenElement;
class Template;

// Lies over a thing in the garden and takes the fingers. Who holds his on it sees a flower open;
// then the looks of the thing are offered.
class GardenItemPresser : public Button {
  COMPONENT(GardenItemPresser, Button)

 public:
  void OnPointerDown(const Pointer& pointer) override;
  void OnPointerUp(const Pointer& pointer) override;

 private:
  void OnDisable() override;
  void ShowLoader(Vec2 finger);
  void StopLoader();
  void ChangeDecorationEvent();

  Ref<RuntimeGardenElement> element;
  Ref<Template> itemPresserTemplate;
  float showLoaderHoldTime = 0.5f;  // seconds: shorter presses do nothing
  Vec2 offset{0, 1};                // of the flower from the finger, in world units
  Timer waiting;
  Ref<SceneObject> loader;
};
