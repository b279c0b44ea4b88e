/*
 * Pointer events note which fingers hold a control, a target colour is set to match, and
 * LateUpdate brings the image towards it. SimpleRepeatButton lists its fingers and stays pressed
 * until the last has gone, whereas SimpleRepeatArea knows one finger and looks through the touches
 * itself to see whether it has lifted.
 */
#include "screens/controls/RepeatButtons.h"

#include <algorithm>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Image.h"
#include "engine/Input.h"

DESCRIBE(PressTint, baseColor, pressedColor, fadeDuration)
DESCRIBE(SimpleRepeatButton, useColorManager, colorCategory, tintColor)
DESCRIBE(AnimatedRepeatButton)
DESCRIBE(SimpleRepeatArea)

// ---- The colour

void PressTint::SetTarget(Color color) {
  target = color;
  fadeStart = App::Current().realNow;
}

void PressTint::Fade(Image& image) const {
  constexpr float shortest = 0.1f;
  if (image.color == target) return;
  const auto elapsed = static_cast<float>(App::Current().realNow - fadeStart);
  // The mix starts from baseColor: 0.05 seconds into a fade of 0.1 it is half way to pressedColor,
  // while a target of baseColor is reached at once. The lower bound also keeps a duration of 0
  // from dividing by zero.
  image.color =
      Mix(baseColor, target, std::clamp(elapsed / std::max(shortest, fadeDuration), 0.0f, 1.0f));
}

// ---- A button

static Color Times(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

void SimpleRepeatButton::OnCreate() {
  if (useColorManager) {
    baseColor = Manager::Get<ColorManager>()->GetColorForCategory(colorCategory);
    // Multiplied channel by channel: 0.8 with a tint of 0.5 gives 0.4.
    pressedColor = Times(baseColor, tintColor);
  }
  Get<Image>().color = baseColor;
  SetTarget(baseColor);
}

void SimpleRepeatButton::OnPointerDown(const Pointer& pointer) {
  pressed = true;
  SetTarget(pressedColor);
  fingerIds.push_back(pointer.finger);
  onFingerDown(pointer.finger);
  fingerId = pointer.finger;
}

void SimpleRepeatButton::Update() {
  if (pressed) onFingerStay(fingerId);
}

void SimpleRepeatButton::OnPointerUp(const Pointer& pointer) {
  SetTarget(baseColor);
  onFingerUp(pointer.finger);
  std::erase(fingerIds, pointer.finger);
  pressed = !fingerIds.empty();
  fingerId = -1;
}

void SimpleRepeatButton::LateUpdate() { Fade(Get<Image>()); }

void SimpleRepeatButton::OnDisable() {
  LetGo();
  SetTarget(baseColor);
}
void SimpleRepeatButton::OnPause(bool) { LetGo(); }

// Drops the fingers without calling onFingerUp for them.
void SimpleRepeatButton::LetGo() {
  pressed = false;
  fingerIds.clear();
  fingerId = -1;
}

void AnimatedRepeatButton::Update() {
  // The exchange stores the new state and yields the old one, so the animator is told of changes
  // alone.
  if (std::exchange(wasPressed, pressed) != pressed) Get<Animator>().Set("pressed", pressed);
}

// ---- An area

void SimpleRepeatArea::OnCreate() {
  image = FindBelow<Image>();
  image->color = baseColor;
  SetTarget(baseColor);
}

static bool HasLifted(int finger) {
  return std::ranges::any_of(App::State<Input>().Touches(), [finger](const Touch& touch) {
    return touch.finger == finger &&
           (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled);
  });
}

void SimpleRepeatArea::LateUpdate() {
  if (fingerId >= 0 && HasLifted(fingerId)) fingerId = -1;
  const bool isHeld = fingerId >= 0;
  // Only on a change, because SetTarget starts the fade anew.
  if (std::exchange(isPressed, isHeld) != isHeld) SetTarget(isHeld ? pressedColor : baseColor);
  Fade(*image);
}
