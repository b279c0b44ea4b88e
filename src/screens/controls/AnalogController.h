#pragma once

#include <vector>

#include "engine/Input.h"
#include "engine/Tween.h"
#include "screens/State.h"

class Image;
class SimpleRepeatButton;
class Widget;

// A stick on the screen: a knob that follows a finger within its rectangle.
class AnalogController : public Component {
  COMPONENT(AnalogController, Component)

 public:
  virtual void OnTouchStart(Vec2 position) {}  // pixels
  virtual void OnTouchContinue(Vec2 position) {}
  virtual void OnTouchEnd() {}

  void SetGaugePosition(Vec2 fingerOffset);  // from its centre, in pixels
  void SetGaugeCenterPositon();
  Vec2 GetStickAnchor() const;  // where the knob is in the rectangle: 0.5 is the middle
  void UpdateAnalogControllerPosition();

  Vec2 center{0};  // pixels

 protected:
  void OnCreate() override;
  virtual Widget& Area() const;  // in which the knob moves

  Ref<Widget> gaugeTransform;  // the knob

 private:
  bool useIndicators = false;
  Ref<Image> leftIndicator, rightIndicator, upIndicator, downIndicator;
  float indicatorPressedAlpha = 0.8f, indicatorReleasedAlpha = 0.4f;
};

// It is there as long as a finger is. Until the player has found it, its background shows the
// place.
class FadingAnalogController : public AnalogController {
  COMPONENT(FadingAnalogController, AnalogController)

 public:
  void OnTouchStart(Vec2 position) override;
  void OnTouchContinue(Vec2 position) override;
  void OnTouchEnd() override;

 protected:
  void OnCreate() override;
  Widget& Area() const override { return *gaugeRect; }

 private:
  void Fade(float from, float to);
  void Show(float part);

  Ref<Image> fadingBackground;
  Ref<Widget> gaugeRect;
  float backgroundTransparency = 0.5f;
  bool allowMove = false;  // it jumps to where the finger lands
  Tween fade;
};

// Reads a stick whose button says which finger holds it.
class UniversalAnalogInput {
 public:
  UniversalAnalogInput(Ref<AnalogController> analog, Ref<SimpleRepeatButton> analogStick)
      : analog(analog), analogStick(analogStick) {}

  Vec2 CalculatePosition();             // to be asked each frame; -1 to 1 on both axes
  bool IsInDeadZone(float size) const;  // of its square, by the latest value
  bool IsTouching() const { return touching; }
  bool IsStickPressed() const;
  Vec2 GetStickAnchor() const { return analog->GetStickAnchor(); }
  void Reset();

 private:
  Ref<AnalogController> analog;
  Ref<SimpleRepeatButton> analogStick;
  Vec2 analogPosition{0};
  bool touching = false;
};

struct CurrentInputInfo {
  TouchPhase phase = TouchPhase::Canceled;
  Vec2 position{0};

  bool TouchDetected() const { return phase < TouchPhase::Ended; }
};

// The touches that mean the game and not its controls: App::State<PlayerInputInfo>().
struct PlayerInputInfo {
  CurrentInputInfo inputInfo() const;

  Ref<SimpleRepeatButton> inputArea;
};

// Its object goes when none of these screens is on top.
class StateDependentBehaviour : public Component {
  COMPONENT(StateDependentBehaviour, Component)

 public:
  static void Add(SceneObject& object, std::vector<StateType> screens);

 private:
  void Update() override;

  std::vector<StateType> screens;
};
