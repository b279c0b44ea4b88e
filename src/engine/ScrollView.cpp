/*
 * Moves a content widget behind a window by finger, wheel, scroll bars or code. All of these end
 * in MoveContent, which shifts the content and lets Tell bring the bars and the listener up to
 * date. Overshoot gives the way back into bounds; the wheel takes it at once, while LateUpdate
 * springs back over several frames and lets a thrown content swing out. A drag sets held_, which
 * keeps LateUpdate from moving anything until the finger is lifted.
 */
#include "engine/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/App.h"
#include "engine/Canvas.h"
#include "engine/ScrollBar.h"

DESCRIBE(ScrollView, content, horizontal, vertical, horizontalBar, verticalBar, ScrollToTop)
OPTIONAL(ScrollView, horizontalBar, verticalBar)

namespace {

constexpr float wheelStep = 80;  // units a line
constexpr float friction = 2;    // a swing loses this part of its speed a second, at first
constexpr float pullBack = 14;   // how fast it returns from beyond its end

// The content's rectangle as the window sees it.
Rect PlaceOf(const Widget& content) {
  const Rect own = content.LocalRect();
  const Vec3 scale = content.Owner().scale, position = content.Owner().position;
  return {position.x + own.x * scale.x, position.y + own.y * scale.y, own.width * scale.x,
      own.height * scale.y};
}

}  // namespace

void ScrollView::Validate() const {
  if (!content) throw std::runtime_error("needs its content");
}

void ScrollView::OnCreate() {
  if (verticalBar) verticalBar->SetListener(Do([this](float to) { SetVerticalPosition(to); }));
  if (horizontalBar)
    horizontalBar->SetListener(Do([this](float to) { SetHorizontalPosition(to); }));
  // Starts within bounds, and gives the bars their first state through Tell.
  MoveContent(Overshoot());
}

void ScrollView::SetListener(Callback<Vec2> listener) { listener_ = std::move(listener); }

// ---- Places

Vec2 ScrollView::Hidden() const {
  return glm::max(PlaceOf(*content).Size() - Get<Widget>().Size(), Vec2(0));
}

Vec2 ScrollView::Overshoot() const {
  const Rect window = Get<Widget>().LocalRect(), inside = PlaceOf(*content);
  const Vec2 hidden = Hidden();
  // What is smaller than the window lies at its upper left corner.
  const Vec2 least(window.x - hidden.x, window.Top() - inside.height);
  // With a window from 0 to 100 and a content 300 high, the content's lower edge may lie from -200
  // to 0; at 20 the result is -20. A content 60 high has only one place, 40.
  const Vec2 most(window.x, window.Top() - inside.height + hidden.y);
  return glm::clamp(Vec2(inside.x, inside.y), least, most) - Vec2(inside.x, inside.y);
}

Vec2 ScrollView::NormalizedPosition() const {
  const Rect window = Get<Widget>().LocalRect(), inside = PlaceOf(*content);
  const Vec2 hidden = Hidden();
  // With 200 units hidden and the content 50 below the window's lower edge, y is 0.25. Where
  // nothing is hidden, fixed values stand in for a division by zero.
  return {hidden.x > 0 ? (window.x - inside.x) / hidden.x : 0,
      hidden.y > 0 ? (window.y - inside.y) / hidden.y : 1};
}

void ScrollView::SetNormalizedPosition(Vec2 to) {
  speed_ = {0, 0};
  // The content moves against the position: from 0.25 to 1 with 200 hidden, it goes down by 150.
  // An axis with nothing hidden stays put.
  MoveContent((NormalizedPosition() - to) * Hidden());
}

void ScrollView::MoveContent(Vec2 by) {
  content->Owner().position += Vec3(by, 0);
  Tell();
}

void ScrollView::Tell() {
  const Vec2 now = NormalizedPosition();
  const Vec2 visible = Get<Widget>().Size() / glm::max(PlaceOf(*content).Size(), Vec2(1));
  if (horizontalBar) horizontalBar->Show(now.x, visible.x);
  if (verticalBar) verticalBar->Show(now.y, visible.y);
  if (now == told_) return;
  // Stored before the call, as a listener may move the content and so come back here; the round
  // ends once the position stays the same.
  told_ = now;
  listener_(now);
}

// ---- A finger

void ScrollView::OnGrab(const Pointer&) { speed_ = {0, 0}; }

void ScrollView::OnDragBegin(const Pointer&) {
  held_ = true;
  speed_ = {0, 0};
}

void ScrollView::OnDrag(const Pointer& pointer) {
  const Ref canvas = FindAbove<Canvas>();
  if (!canvas) return;
  const auto place = [&](Vec2 screen) { return Vec2(Owner().ToLocal(canvas->ToWorld(screen))); };
  // Both ends of the movement are converted and then subtracted, which gives it in the window's
  // own units, whatever the scale above it.
  Vec2 by = place(pointer.position) - place(pointer.position - pointer.moved);
  if (!horizontal) by.x = 0;
  if (!vertical) by.y = 0;

  // Beyond an end it follows less and less.
  const Vec2 window = Get<Widget>().Size(), overshoot = Overshoot();
  for (const int axis : {0, 1}) {
    // Opposite signs mean that the finger pulls further away. In a window of 400, a content 100
    // beyond its end follows at half the pace, and from 200 on not at all.
    if (by[axis] * overshoot[axis] < 0) {
      by[axis] *= std::max(0.0f, 1 - 2 * std::abs(overshoot[axis]) / window[axis]);
    }
  }
  const float seconds = std::max(App::Current().realFrameTime, 0.001f);
  // Blends the finger's speed over several frames, so that one jerky frame doesn't decide the
  // throw: at 60 frames a second, each new value counts for a fifth.
  speed_ = glm::mix(speed_, by / seconds, std::min(1.0f, 12 * seconds));
  MoveContent(by);
}

void ScrollView::OnDragEnd(const Pointer&) { held_ = false; }

void ScrollView::OnScroll(const Pointer&, Vec2 lines) {
  if (!vertical) lines.x -= lines.y;  // most wheels turn one way only
  speed_ = {0, 0};
  MoveContent(Vec2(horizontal ? -lines.x : 0, vertical ? -lines.y : 0) * wheelStep);
  MoveContent(Overshoot());
}

// If held_ stayed set, LateUpdate would neither swing nor spring back once this is switched on
// again.
void ScrollView::OnDisable() {
  held_ = false;
  speed_ = {0, 0};
}

void ScrollView::LateUpdate() {
  if (!content) return;
  const float seconds = App::Current().realFrameTime;
  if (held_) {
    speed_ *= std::exp(-10 * seconds);  // a finger that rests before it is lifted throws nothing
    return;
  }
  const Vec2 overshoot = Overshoot();
  Vec2 by(0);
  for (const int axis : {0, 1}) {
    if (std::abs(overshoot[axis]) > 0.05f) {
      // A damped spring, exact for any length of a frame.
      const float away = -overshoot[axis], fade = std::exp(-pullBack * seconds);
      // From 100 beyond the end, at rest, a frame of 0.1 seconds gives a push of 1400 and leaves
      // about 59. Speed left over from a throw carries the content further out before it returns.
      const float push = speed_[axis] + pullBack * away;
      by[axis] = (away + push * seconds) * fade - away;
      speed_[axis] = (speed_[axis] - pullBack * push * seconds) * fade;
    } else {
      speed_[axis] *= std::exp(-friction * seconds);
      // Fading alone would never reach 0. The overshoot added below, at most 0.05 here, sets the
      // content exactly on its end.
      if (std::abs(speed_[axis]) < 5) speed_[axis] = 0;
      by[axis] = overshoot[axis] + speed_[axis] * seconds;
    }
  }
  MoveContent(by);
}
