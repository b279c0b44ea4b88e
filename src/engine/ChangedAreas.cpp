#include "engine/ChangedAreas.h"

#include <algorithm>

namespace {

// What it costs to begin with another area, as if that were so much larger: a hundredth of the
// screen.
constexpr float beginning = 0.04f;

float SizeOf(Vec4 area) { return (area.z - area.x) * (area.w - area.y); }

Vec4 Around(Vec4 a, Vec4 b) {
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.z, b.z), std::max(a.w, b.w)};
}

// Two that are drawn with less work together become one, which may then swallow others.
void Add(std::vector<Vec4>& areas, Vec4 area) {
  area = glm::clamp(area, Vec4(-1), Vec4(1));
  if (SizeOf(area) <= 0) return;
  const auto belongsToIt = [&area](Vec4 other) {
    return SizeOf(Around(area, other)) <= SizeOf(area) + SizeOf(other) + beginning;
  };
  for (;;) {
    const auto other = std::ranges::find_if(areas, belongsToIt);
    if (other == areas.end()) break;
    area = Around(area, *other);
    areas.erase(other);
  }
  areas.push_back(area);
}

}  // namespace

std::vector<Vec4> ChangedAreas(
    std::span<const DrawnShape> before, std::span<const DrawnShape> now) {
  std::vector<Vec4> areas;
  auto old = before.begin();
  for (const DrawnShape& shape : now) {
    const auto same = std::find_if(old, before.end(),
        [&shape](const DrawnShape& other) { return other.looks == shape.looks; });
    if (same == before.end()) {
      Add(areas, shape.area);
      continue;
    }
    for (; old != same; ++old) Add(areas, old->area);  // they have gone, or lie higher now
    ++old;
  }
  for (; old != before.end(); ++old) Add(areas, old->area);
  return areas;
}
