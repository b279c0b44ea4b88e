/*
 * Turns presses and drags into a value from 0 to 1 and places the thumb by it. SetValue tells the
 * listener, Show doesn't, so a listener may answer with Show without starting a loop.
 */
#include "engine/ScrollBar.h"

#include <algorithm>

#include "engine/Canvas.h"

DESCRIBE(ScrollBar, vertical, thumb, SetValue)
OPTIONAL(ScrollBar, thumb)

void ScrollBar::SetListener(Callback<float> listener) { listener_ = std::move(listener); }

void ScrollBar::SetValue(float to) {
  to = std::clamp(to, 0.0f, 1.0f);
  if (value_ == to) return;
  Show(to, visiblePart_);
  listener_(to);
}

void ScrollBar::Show(float value, float visiblePart) {
  value_ = std::clamp(value, 0.0f, 1.0f);
  constexpr float smallestThumb = 0.2f;  // a finger has to hit it
  visiblePart_ = std::clamp(visiblePart, smallestThumb, 1.0f);
  if (!thumb) return;
  // The value spreads over the room the thumb leaves free: at 0.5 with a visible part of 0.4, the
  // thumb reaches from 0.3 to 0.7.
  const float start = value_ * (1 - visiblePart_), end = start + visiblePart_;
  thumb->SetAnchors(vertical ? Anchors{{0, start}, {1, end}} : Anchors{{start, 0}, {end, 1}});
}

float ScrollBar::PartAt(Vec2 screenPoint) const {
  const Ref canvas = FindAbove<Canvas>();
  if (!canvas) return 0;
  const Rect bar = Get<Widget>().LocalRect();
  const Vec3 point = Owner().ToLocal(canvas->ToWorld(screenPoint));
  return vertical ? (point.y - bar.y) / bar.height : (point.x - bar.x) / bar.width;
}

void ScrollBar::OnPointerDown(const Pointer& pointer) {
  Control::OnPointerDown(pointer);
  const float start = value_ * (1 - visiblePart_);
  grabbedAt_ = PartAt(pointer.position) - start;
  const bool besideThumb = grabbedAt_ < 0 || grabbedAt_ > visiblePart_;
  // Pressed beside the thumb, the bar takes it by its middle, and OnDrag brings it under the
  // pointer.
  if (besideThumb) grabbedAt_ = visiblePart_ / 2;
  OnDrag(pointer);
}

void ScrollBar::OnDrag(const Pointer& pointer) {
  // A thumb that fills the bar has nowhere to go, and the division below would be by zero.
  if (!IsInteractable() || visiblePart_ >= 1) return;
  SetValue((PartAt(pointer.position) - grabbedAt_) / (1 - visiblePart_));
}
