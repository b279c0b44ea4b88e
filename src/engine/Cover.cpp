/*
 * Scales its object evenly to fill the widget above, applying only the change since the last Fit,
 * so that it can run every frame.
 */
#include "engine/Cover.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/Widget.h"

DESCRIBE(Cover, drawn, largest)

void Cover::Fit() {
  const Widget* above = Owner().Parent() ? Owner().Parent()->Find<Widget>() : nullptr;
  if (!above) return;
  const Vec2 size = glm::max(drawn, Get<Widget>().Size());
  const Vec2 needed = above->Size() / size;
  const float scale = std::clamp(std::max(needed.x, needed.y), 1.0f, largest);
  // Height is left over only where largest stops the growth: 1000 above a scaled 800 gives 100.
  const float lower = std::max(above->Size().y - size.y * scale, 0.0f) / 2;
  if (scale == scale_ && lower == lower_) return;

  // Clips may be moving it, too.
  Owner().scale *= Vec3(scale / scale_, scale / scale_, 1);
  const Vec2 place = Get<Widget>().AnchoredPosition();
  Get<Widget>().SetAnchoredPosition(place + Vec2(0, lower_ - lower));
  scale_ = scale;
  lower_ = lower;
}
