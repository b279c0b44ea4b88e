#include "engine/Collider.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/App.h"
#include "engine/Camera.h"

DESCRIBE(Collider, center, size)

namespace {

struct Colliders {
  std::vector<Collider*> running;
  int made = 0;
};

// Boxes that merely touch do not overlap: cards laid edge to edge leave each other free.
constexpr float touching = 1e-4f;

struct Range {
  float from, to;
  bool Meets(float otherFrom, float otherTo) const { return otherFrom <= to && otherTo >= from; }
};

Range DepthOf(const Box& box) {
  return {box.center.z - box.size.z / 2, box.center.z + box.size.z / 2};
}

Vec2 Turned(Vec2 vector, float degrees) {
  const float angle = glm::radians(degrees);
  return {vector.x * std::cos(angle) - vector.y * std::sin(angle),
      vector.x * std::sin(angle) + vector.y * std::cos(angle)};
}

// Whether two turned rectangles overlap, seen from the front: no edge of either parts them.
bool Overlap2D(const Box& a, const Box& b) {
  const Vec2 apart = Vec2(b.center) - Vec2(a.center);
  const Vec2 halfA = Vec2(a.size) * 0.5f, halfB = Vec2(b.size) * 0.5f;
  const Vec2 turn = glm::abs(Turned({1, 0}, b.angle - a.angle));  // cosine, sine
  const auto parted = [&turn](Vec2 apartInOwn, Vec2 own, Vec2 other) {
    const Vec2 reach(other.x * turn.x + other.y * turn.y, other.x * turn.y + other.y * turn.x);
    const Vec2 gap = glm::abs(apartInOwn) - own - reach;
    return gap.x > -touching || gap.y > -touching;
  };
  return !parted(Turned(apart, -a.angle), halfA, halfB) &&
         !parted(Turned(apart, -b.angle), halfB, halfA);
}

bool RayMeets(const Box& box, Vec3 from, Vec3 direction, float distance) {
  const Vec3 half = box.size * 0.5f;
  const Vec3 apart = from - box.center;
  const Vec3 start(Turned(apart, -box.angle), apart.z);
  const Vec3 way(Turned(direction, -box.angle), direction.z);
  float enters = 0, leaves = distance;
  for (int axis = 0; axis < 3; ++axis) {
    if (way[axis] == 0) {
      if (std::abs(start[axis]) > half[axis]) return false;
      continue;
    }
    const float one = (-half[axis] - start[axis]) / way[axis];
    const float other = (half[axis] - start[axis]) / way[axis];
    enters = std::max(enters, std::min(one, other));
    leaves = std::min(leaves, std::max(one, other));
  }
  return enters <= leaves;
}

}  // namespace

// ---- Its life

void Collider::OnCreate() { age_ = App::State<Colliders>().made++; }
void Collider::OnEnable() { App::State<Colliders>().running.push_back(this); }
void Collider::OnDisable() { std::erase(App::State<Colliders>().running, this); }

Box Collider::WorldBox() const {
  // Upwards stays upwards when a card turns over about y, so its angle is taken from there.
  const Vec3 up = Owner().WorldRotation() * Vec3(0, 1, 0);
  return {Owner().ToWorld(center), size * glm::abs(Owner().WorldScale()),
      glm::degrees(std::atan2(-up.x, up.y))};
}

// ---- Questions

template <class F>
std::vector<Ref<Collider>> Collider::FindWhere(F meets) {
  struct Hit {
    float depth;
    Collider* collider;
  };
  std::vector<Hit> hits;
  for (Collider* collider : App::State<Colliders>().running) {
    if (meets(*collider)) hits.push_back({collider->Owner().ToWorld(collider->center).z, collider});
  }
  std::ranges::sort(hits, [](const Hit& a, const Hit& b) {
    return a.depth != b.depth ? a.depth < b.depth : a.collider->age_ < b.collider->age_;
  });
  std::vector<Ref<Collider>> found;
  for (const Hit& hit : hits) found.push_back(*hit.collider);
  return found;
}

std::vector<Ref<Collider>> Collider::FindInColumn(const Box& box, float from, float to) {
  const float reach = glm::length(Vec2(box.size)) / 2;
  return FindWhere([&](const Collider& collider) {
    // Most are far away, which is quick to see.
    const SceneObject& object = collider.Owner();
    const Vec2 size = collider.size * object.WorldScale();
    const Vec2 apart = Vec2(object.ToWorld(collider.center)) - Vec2(box.center);
    const float near = reach + glm::length(size) / 2;
    if (glm::dot(apart, apart) > near * near) return false;

    const Box other = collider.WorldBox();
    return DepthOf(other).Meets(from, to) && Overlap2D(box, other);
  });
}

std::vector<Ref<Collider>> Collider::Overlap(const Box& box) {
  const Range depth = DepthOf(box);
  return FindInColumn(box, depth.from, depth.to);
}

std::vector<Ref<Collider>> Collider::Sweep(const Box& box, float directionZ, float distance) {
  const Range depth = DepthOf(box);
  const float way = distance * (directionZ < 0 ? -1 : 1);
  return FindInColumn(
      box, std::min(depth.from, depth.from + way), std::max(depth.to, depth.to + way));
}

std::vector<Ref<Collider>> Collider::Ray(Vec3 from, Vec3 direction, float distance) {
  direction = glm::normalize(direction);
  return FindWhere([&](const Collider& collider) {
    return RayMeets(collider.WorldBox(), from, direction, distance);
  });
}

std::vector<Ref<Collider>> Collider::Pick(Vec2 screenPoint) {
  if (!FindTagged("MainCamera")) return {};  // nobody sees the board
  const Camera& camera = Camera::Main();
  const Vec3 near = camera.ScreenToWorld(screenPoint, camera.nearest);
  const Vec3 far = camera.ScreenToWorld(screenPoint, camera.farthest);
  return Ray(near, far - near, glm::distance(near, far));
}
