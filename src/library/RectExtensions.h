#pragma once

#include <algorithm>
#include <array>

#include "engine/Math.h"

class RectExtensions {
 public:
  static std::array<Vec2, 4> GetCorners(const Rect& rect) {  // the lower two, then the upper two
    return {{{rect.x, rect.y}, {rect.Right(), rect.y}, {rect.x, rect.Top()},
        {rect.Right(), rect.Top()}}};
  }

  static std::array<Vec2, 4> GetEdgesCenter(const Rect& rect) {  // bottom, right, left, top
    const Vec2 center = rect.Center();
    return {
        {{center.x, rect.y}, {rect.Right(), center.y}, {rect.x, center.y}, {center.x, rect.Top()}}};
  }

  // Without an overlap, the width or height is negative.
  static Rect GetOverlappingRect(const Rect& r1, const Rect& r2) {
    const float x = std::max(r1.x, r2.x), y = std::max(r1.y, r2.y);
    return {x, y, std::min(r1.Right(), r2.Right()) - x, std::min(r1.Top(), r2.Top()) - y};
  }
};
