/*
 * Keeps a number between two ends and shows it by stretching a bar, placing a knob, or both. A
 * pointer's position becomes a share of the track and then a value, which SetValue rounds, clamps,
 * stores, shows and reports, in that order.
 */
#include "engine/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/Canvas.h"

DESCRIBE(Slider, value, minimum, maximum, wholeNumbers, fill, knob, SetValue)
OPTIONAL(Slider, knob, fill)

void Slider::OnCreate() { SetRange(minimum, maximum); }

void Slider::SetRange(float from, float to) {
  minimum = from;
  maximum = to;
  SetValue(value);
  // SetValue returns early when the value still fits, yet its share of the new range may differ,
  // so it is shown again.
  Show();
}

void Slider::SetValue(float to) {
  to = std::clamp(wholeNumbers ? std::round(to) : to, minimum, maximum);
  if (value == to) return;
  value = to;
  Show();
  listener_(value);
}

void Slider::SetListener(Callback<float> listener) { listener_ = std::move(listener); }

void Slider::Show() {
  const float part = maximum > minimum ? (value - minimum) / (maximum - minimum) : 0;
  if (fill) {
    // Even a little is seen as a whole drop.
    const Vec2 track = fill->Owner().Parent()->Get<Widget>().Size();
    // On a track of 200 by 20 this is 0.1, and half the range then fills 0.55 of it.
    const float least = track.x > 0 ? std::min(track.y / track.x, 1.0f) : 0;
    fill->Owner().SetActive(part > 0);
    fill->SetAnchors({{0, 0}, {glm::mix(least, 1.0f, part), 1}});
  }
  if (knob) knob->SetAnchors({{part, 0.5f}, {part, 0.5f}});
}

void Slider::OnPointerDown(const Pointer& pointer) {
  Control::OnPointerDown(pointer);
  MoveTo(pointer.position);
}

void Slider::OnDrag(const Pointer& pointer) { MoveTo(pointer.position); }

void Slider::MoveTo(Vec2 screenPoint) {
  const Widget* moving = knob ? knob.Get() : fill.Get();
  const Ref canvas = FindAbove<Canvas>();
  if (!IsInteractable() || !moving || !canvas) return;
  const SceneObject& track = *moving->Owner().Parent();
  const Rect length = track.Get<Widget>().LocalRect();
  const float part = (track.ToLocal(canvas->ToWorld(screenPoint)).x - length.x) / length.width;
  SetValue(minimum + part * (maximum - minimum));
}
