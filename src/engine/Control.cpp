/*
 * Dims a control that can't be used and shrinks it under a finger. The pointer calls only store a
 * starting depth, a time and a finger count. Press works out the present depth from these whenever
 * BeginDraw asks.
 */
#include "engine/Control.h"

#include <algorithm>
#include <cmath>

#include "engine/App.h"
#include "engine/CanvasGroup.h"
#include "engine/DrawList.h"
#include "engine/Widget.h"

DESCRIBE(Control, interactable, pressedScale)

bool Control::IsInteractable() const {
  if (!interactable || !IsRunning()) return false;
  for (const SceneObject* object = &Owner(); object; object = object->Parent()) {
    const CanvasGroup* group = object->Find<CanvasGroup>();
    if (group && group->IsRunning() && !group->interactable) return false;
  }
  return true;
}

// ---- Its look

void Control::OnPointerDown(const Pointer&) {
  if (!IsInteractable()) return;
  // Press still needs the old time and finger count, so it runs before they change; the look then
  // goes on from its present depth without a jump.
  pressThen_ = Press();
  changedAt_ = App::Current().realNow;
  ++fingers_;
}

void Control::OnPointerUp(const Pointer&) {
  if (fingers_ == 0) return;
  pressThen_ = Press();
  changedAt_ = App::Current().realNow;
  --fingers_;
}

void Control::OnDisable() {
  fingers_ = 0;
  changedAt_ = -100;
}

float Control::Press() const {
  const float seconds = static_cast<float>(App::Current().realNow - changedAt_);
  if (fingers_ > 0) return std::min(1.0f, pressThen_ + seconds / 0.06f);
  // Letting go swings past rest: from depth 1, after 0.112 seconds it is about -0.21, which a
  // pressedScale of 0.94 draws at about 1.012.
  return pressThen_ * std::exp(-14 * seconds) * std::cos(28 * seconds);
}

void Control::BeginDraw(DrawList& list) {
  if (!IsInteractable()) {
    list.tint = {list.tint.r * 0.8f, list.tint.g * 0.82f, list.tint.b * 0.86f, list.tint.a * 0.7f};
  }
  const float press = Press();
  if (std::abs(press) < 0.01f) return;
  const Vec3 middle(Get<Widget>().LocalRect().Center(), 0);
  const float scale = 1 + (pressedScale - 1) * press;
  list.matrix = glm::translate(list.matrix, middle);
  list.matrix = glm::scale(list.matrix, Vec3(scale, scale, 1));
  list.matrix = glm::translate(list.matrix, -middle);
}
