#pragma once

#include <vector>

#include "engine/PointerEvents.h"
#include "screens/controls/ColorManager.h"

class Image;

// The image beside it fades to another colour while it is pressed; let go, it is at once as before.
class PressTint : public Component {
  COMPONENT(PressTint, Component)

 protected:
  void Fade(Image& image) const;  // each frame
  void SetTarget(Color color);

  Color baseColor, pressedColor{0.5f, 0.5f, 0.5f};
  float fadeDuration = 0.1f;  // seconds

 private:
  Color target;
  double fadeStart = 0;
};

// Held by any number of fingers, each of which it tells of.
class SimpleRepeatButton : public PressTint, public PointerEvents {
  COMPONENT(SimpleRepeatButton, PressTint)

 public:
  void OnPointerDown(const Pointer& pointer) override;
  void OnPointerUp(const Pointer& pointer) override;

  Callback<int> onFingerDown, onFingerUp;
  Callback<int> onFingerStay;  // each frame, with the finger that came last
  bool pressed = false;
  std::vector<int> fingerIds;  // that hold it, in the order in which they came
  int fingerId = -1;           // the one that came last; -1: none, or it has gone

 protected:
  void OnCreate() override;
  void Update() override;

 private:
  void LateUpdate() override;
  void OnDisable() override;
  void OnPause(bool paused) override;
  void LetGo();

  bool useColorManager = false;
  ColorCategory colorCategory = ColorCategory::MAIN_COLOR;
  Color tintColor{0.5f, 0.5f, 0.5f};  // with the theme: what its colour is multiplied with
};

// Tells its animator, by the flag "pressed", instead of others.
class AnimatedRepeatButton : public SimpleRepeatButton {
  COMPONENT(AnimatedRepeatButton, SimpleRepeatButton)

 private:
  void Update() override;

  bool wasPressed = false;
};

// Held as long as a finger is over it, wherever it came down.
class SimpleRepeatArea : public PressTint, public PointerEvents {
  COMPONENT(SimpleRepeatArea, PressTint)

 public:
  void OnPointerEnter(const Pointer& pointer) override { fingerId = pointer.finger; }
  void OnPointerExit(const Pointer&) override { fingerId = -1; }

  int fingerId = -1;

 private:
  void OnCreate() override;
  void LateUpdate() override;

  Ref<Image> image;  // the first one below it
  bool isPressed = false;
};
