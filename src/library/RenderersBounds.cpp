/*
 * Measures the sprites below an object: MaximumBounds folds their corners into one box, and
 * Calculate3DElementRectOnUI projects that box's eight corners through the camera and frames them.
 */
#include "library/RenderersBounds.h"

#include <limits>

#include "engine/Camera.h"
#include "engine/Sprite.h"
#include "library/RectExtensions.h"

RenderersBounds::Box RenderersBounds::MaximumBounds(const SceneObject& object) {
  constexpr float most = std::numeric_limits<float>::max();
  // The ends start inside out, so the first corner replaces both.
  Vec3 low(most), high(-most);
  for (const Ref<Sprite>& sprite : object.FindAllBelow<Sprite>()) {
    for (const Vec2 corner : RectExtensions::GetCorners(sprite->Bounds())) {
      const Vec3 place = sprite->Owner().ToWorld(Vec3(corner, 0)) - object.WorldPosition();
      low = glm::min(low, place);
      high = glm::max(high, place);
    }
  }
  return {(low + high) / 2.0f, high - low};
}

Rect RenderersBounds::Calculate3DElementRectOnUI(
    const SceneObject& element, const Camera& cam, float rectMultiplier) {
  const Box box = MaximumBounds(element);
  Vec2 low(std::numeric_limits<float>::max()), high = -low;
  for (int corner = 0; corner < 8; ++corner) {
    // The bits of the number choose the sides: 5 is binary 101 and gives (0.5, -0.5, 0.5).
    const Vec3 side(
        corner & 4 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 1 ? 0.5f : -0.5f);
    const Vec2 seen = cam.WorldToScreen(element.WorldPosition() + box.center + box.size * side);
    low = glm::min(low, seen);
    high = glm::max(high, seen);
  }
  const Vec2 size = (high - low) * rectMultiplier;
  // Low 10, high 30 and a multiplier of 2 give size 40 and corner 0: the middle stays at 20.
  const Vec2 corner = (low + high - size) / 2.0f;
  return {corner.x, corner.y, size.x, size.y};
}
