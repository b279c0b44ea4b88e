#pragma once

#include "engine/PointerEvents.h"

class ScrollBar;
class Widget;

// Shows a part of something larger, which a finger moves. Its own widget is the window, clipped by
// a ClipArea beside it; the content lies right below. Switched off, it stays where it is, but code
// still moves it.
class ScrollView : public Component, public DragEvents {
  COMPONENT(ScrollView, Component)

 public:
  // Where the window stands on the content: 0 is its left and lower end, 1 the right and upper one.
  // While it is pulled beyond an end, it is below 0 or above 1.
  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(Vec2 to);
  void SetHorizontalPosition(float to) { SetNormalizedPosition({to, NormalizedPosition().y}); }
  void SetVerticalPosition(float to) { SetNormalizedPosition({NormalizedPosition().x, to}); }
  void ScrollToTop() { SetVerticalPosition(1); }
  void SetListener(Callback<Vec2> listener);  // told of each new normalised position

  void OnGrab(const Pointer&) override;
  void OnDragBegin(const Pointer&) override;
  void OnDrag(const Pointer&) override;
  void OnDragEnd(const Pointer&) override;
  void OnScroll(const Pointer&, Vec2 lines) override;

  Ref<Widget> content;
  bool horizontal = false, vertical = true;

 private:
  void Validate() const override;
  void OnCreate() override;
  void LateUpdate() override;
  void OnDisable() override;

  Vec2 Hidden() const;     // how much larger the content is, at least 0
  Vec2 Overshoot() const;  // how far the content has to move to fill the window again
  void MoveContent(Vec2 by);
  void Tell();

  Ref<ScrollBar> horizontalBar, verticalBar;
  Callback<Vec2> listener_;
  Vec2 speed_{0};  // of the content, in units a second
  Vec2 told_{-1};
  bool held_ = false;
};
