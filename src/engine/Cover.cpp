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
  const float uncovered = std::max(above->Size().y - size.y * scale, 0.0f);
  Owner().scale = Vec3(scale, scale, 1);
  Get<Widget>().SetAnchoredPosition({0, -uncovered / 2});
}
