/*
 * Turns a finger on the screen into a stick value. UniversalAnalogInput::CalculatePosition drives
 * it: it takes the latest finger of the button, tells the controller that a touch has started or
 * goes on, moves the knob by the finger's distance from center, and reads the value back from the
 * knob's anchor. So center has to be measured before the knob is moved. The fading kind hangs its
 * alphas and its jump to the finger on the same touch calls. PlayerInputInfo and
 * StateDependentBehaviour work apart from the stick.
 */
#include "screens/controls/AnalogController.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Preferences.h"
#include "engine/Widget.h"
#include "screens/StateMachineManager.h"
#include "screens/controls/RepeatButtons.h"

DESCRIBE(AnalogController, gaugeTransform, useIndicators, leftIndicator, rightIndicator,
    upIndicator, downIndicator, indicatorPressedAlpha, indicatorReleasedAlpha)
DESCRIBE(FadingAnalogController, fadingBackground, gaugeRect, backgroundTransparency, allowMove)
DESCRIBE(StateDependentBehaviour, screens)

// ---- The stick

void AnalogController::OnCreate() { SetGaugeCenterPositon(); }
Widget& AnalogController::Area() const { return Get<Widget>(); }

void AnalogController::UpdateAnalogControllerPosition() {
  center = Camera::Main().WorldToScreen(Area().WorldCenter());
}

void AnalogController::SetGaugePosition(Vec2 fingerOffset) {
  constexpr float reach = 0.4f, ease = 1.2f;
  const Canvas& canvas = *FindAbove<Canvas>();
  const auto place = [&](Vec2 pixel) {
    return Vec2(Area().Owner().ToLocal(canvas.ToWorld(pixel)));
  };
  // The difference of two mapped points cancels the area's position. What remains is a fraction of
  // its size: 60 units to the right in an area 200 wide give 60 / 200 / 1.2 = 0.25, and so an
  // anchor of 0.75.
  Vec2 offset = (place(center + fingerOffset) - place(center)) / Area().Size() / ease;
  // Limits the length and not each axis, so the direction stays; the anchors keep within 0.1 to
  // 0.9.
  if (glm::length(offset) > reach) offset = glm::normalize(offset) * reach;
  const Vec2 anchor = offset + Vec2(0.5f);
  gaugeTransform->SetAnchors({anchor, anchor});

  if (!useIndicators) return;
  constexpr float deadZone = 10;  // pixels
  const auto light = [this](const Ref<Image>& indicator, bool isPressed) {
    indicator->color.a = isPressed ? indicatorPressedAlpha : indicatorReleasedAlpha;
  };
  // Judged by the finger's own offset, before the limit; a diagonal lights two indicators.
  light(leftIndicator, fingerOffset.x < -deadZone);
  light(rightIndicator, fingerOffset.x > deadZone);
  light(downIndicator, fingerOffset.y < -deadZone);
  light(upIndicator, fingerOffset.y > deadZone);
}

void AnalogController::SetGaugeCenterPositon() { gaugeTransform->SetAnchors({}); }
Vec2 AnalogController::GetStickAnchor() const { return gaugeTransform->GetAnchors().min; }

// ---- One that fades

static constexpr const char* analogTouched = "analog.touched";

void FadingAnalogController::OnCreate() {
  AnalogController::OnCreate();
  Show(0);
  // Has to follow Show(0), which would clear this alpha again.
  if (App::Current().preferences().GetInt(analogTouched) == 0) fadingBackground->color.a = 1;
}

void FadingAnalogController::OnTouchStart(Vec2 position) {
  App::Current().preferences().SetInt(analogTouched, 1);
  Fade(0, 1);
  if (!allowMove) return;
  gaugeRect->Owner().SetWorldPosition(FindAbove<Canvas>()->ToWorld(position));
  // The area has just moved to the finger, so the centre measured before this call no longer
  // holds.
  UpdateAnalogControllerPosition();
  SetGaugeCenterPositon();
}

void FadingAnalogController::OnTouchContinue(Vec2) { UpdateAnalogControllerPosition(); }
void FadingAnalogController::OnTouchEnd() { Fade(1, 0); }

void FadingAnalogController::Fade(float from, float to) {
  // A tween that is still running would go on writing the same alphas.
  fade.Cancel();
  fade = ChangeValue(*this, from, to, Do(&FadingAnalogController::Show),
      {.seconds = 0.2f, .ease = TweenEaseType::easeInOutQuad});
}

void FadingAnalogController::Show(float part) {
  fadingBackground->color.a = backgroundTransparency * part;
  gaugeTransform->Get<Image>().color.a = part;
}

// ---- Reading it

static const Touch* FindTouch(int finger) {
  const auto touches = App::State<Input>().Touches();
  const auto found = std::ranges::find(touches, finger, &Touch::finger);
  return found == touches.end() ? nullptr : &*found;
}

bool UniversalAnalogInput::IsStickPressed() const { return analogStick->pressed; }

bool UniversalAnalogInput::IsInDeadZone(float size) const {
  // Compares squares: for a radius of 0.2, pass 0.04.
  return glm::dot(analogPosition, analogPosition) < size;
}

Vec2 UniversalAnalogInput::CalculatePosition() {
  const auto& fingers = analogStick->fingerIds;
  // When the latest finger lifts and an earlier one still holds the stick, that one takes over
  // without a new start.
  const Touch* touch = fingers.empty() ? nullptr : FindTouch(fingers.back());
  if (!touch) {
    Reset();
    return analogPosition;
  }
  if (!std::exchange(touching, true)) {
    analog->UpdateAnalogControllerPosition();
    analog->OnTouchStart(touch->position);
  } else {
    analog->OnTouchContinue(touch->position);
  }
  analog->SetGaugePosition(touch->position - analog->center);
  // Maps the anchors 0.1 to 0.9 onto -1 to 1: 0.75 gives 1.25 * 0.5 = 0.625.
  analogPosition = 1.25f * (2.0f * GetStickAnchor() - 1.0f);
  return analogPosition;
}

void UniversalAnalogInput::Reset() {
  // CalculatePosition comes here on each call without a touch; the exchange lets OnTouchEnd, and
  // with it the fading out, happen once per touch.
  if (std::exchange(touching, false)) analog->OnTouchEnd();
  analog->SetGaugeCenterPositon();
  analogPosition = {0, 0};
}

CurrentInputInfo PlayerInputInfo::inputInfo() const {
  if (!inputArea || inputArea->fingerIds.empty()) return {};
  const Touch* touch = FindTouch(inputArea->fingerIds.back());
  return touch ? CurrentInputInfo{touch->phase, touch->position} : CurrentInputInfo{};
}

// ---- For some screens alone

void StateDependentBehaviour::Add(SceneObject& object, std::vector<StateType> screens) {
  object.Add<StateDependentBehaviour>().screens = std::move(screens);
}

void StateDependentBehaviour::Update() {
  const State* current = TheScreens().currentState();
  const auto isCurrent = [current](
                             const StateType& type) { return current && type.Matches(*current); };
  // With no current screen, or with an empty list, the object goes too.
  if (std::ranges::none_of(screens, isCurrent)) Owner().Destroy();
}
