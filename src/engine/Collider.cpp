#include "engine/Collider.h"

#include <algorithm>
#include <cmath>

#include "engine/App.h"
#include "engine/Camera.h"

DESCRIBE(Collider, center, size)

// A box as it is reckoned with.
struct Collider::Shape {
  Vec3 center, half;  // its middle, and half its size
  Vec2 right{0};      // where its own right side points; of a collider not before Turn

  explicit Shape(const Box& box) : center(box.center), half(box.size * 0.5f) {
    const float angle = glm::radians(box.angle);
    right = {std::cos(angle), std::sin(angle)};
  }

  Shape(const Collider& collider, const Mat4& parent, Vec3 parentScale) {
    const SceneObject& object = collider.Owner();
    Vec3 inParent = object.position;
    if (collider.center != Vec3(0)) inParent += object.rotation * (collider.center * object.scale);
    center = parent * Vec4(inParent, 1);
    half = glm::abs(collider.size * object.scale * parentScale) * 0.5f;
  }

  void Turn(const Collider& collider, const Mat4& parent) {
    // Upwards stays upwards when a card turns over about y, so its angle is taken from there.
    const Vec2 up = Vec3(parent * Vec4(collider.Owner().rotation * Vec3(0, 1, 0), 0));
    const float length = glm::length(up);
    right = length > 0 ? Vec2(up.y, -up.x) / length : Vec2(1, 0);
  }

  // Quick to answer, and "no" for most.
  bool MayOverlap(const Shape& other) const {
    const float reach = half.x + half.y + other.half.x + other.half.y;
    const Vec2 apart = glm::abs(Vec2(center - other.center));
    return apart.x < reach && apart.y < reach;
  }

  Vec2 Inside(Vec2 world) const {  // a direction, as the box itself sees it
    return {glm::dot(world, right), glm::dot(world, Vec2(-right.y, right.x))};
  }
};

namespace {

struct Colliders {
  std::vector<Collider*> running;
  int made = 0;
};

// Boxes that merely touch do not overlap: cards laid edge to edge leave each other free.
constexpr float touching = 1e-4f;

}  // namespace

// ---- Its life

void Collider::OnCreate() { age_ = App::State<Colliders>().made++; }
void Collider::OnEnable() { App::State<Colliders>().running.push_back(this); }
void Collider::OnDisable() { std::erase(App::State<Colliders>().running, this); }

Box Collider::WorldBox() const {
  const SceneObject& parent = *Owner().Parent();
  const Mat4 matrix = parent.WorldMatrix();
  Shape shape(*this, matrix, parent.WorldScale());
  shape.Turn(*this, matrix);
  return {shape.center, shape.half * 2.0f, glm::degrees(std::atan2(shape.right.y, shape.right.x))};
}

// ---- Questions

// Whether no edge of either rectangle parts them, seen from the front.
bool Collider::Overlap2D(const Shape& a, const Shape& b) {
  const Vec2 apart = b.center - a.center;
  const Vec2 turn = glm::abs(a.Inside(b.right));  // cosine, sine
  const auto parted = [&turn](Vec2 apartInside, Vec2 own, Vec2 other) {
    const Vec2 reach(other.x * turn.x + other.y * turn.y, other.x * turn.y + other.y * turn.x);
    const Vec2 gap = glm::abs(apartInside) - own - reach;
    return gap.x > -touching || gap.y > -touching;
  };
  return !parted(a.Inside(apart), a.half, b.half) && !parted(b.Inside(apart), b.half, a.half);
}

template <class F>
std::vector<Ref<Collider>> Collider::FindWhere(const Shape* near, F meets) {
  struct Hit {
    float depth;
    Collider* collider;
  };
  std::vector<Hit> hits;
  // Most cards lie on the same board, whose place is reckoned once.
  const SceneObject* parent = nullptr;
  Mat4 matrix(1);
  Vec3 scale(1);
  for (Collider* collider : App::State<Colliders>().running) {
    const SceneObject& object = collider->Owner();
    if (object.Parent() != parent) {
      parent = object.Parent();
      matrix = parent->WorldMatrix();
      scale = parent->WorldScale();
    }
    Shape shape(*collider, matrix, scale);
    if (near && !near->MayOverlap(shape)) continue;
    shape.Turn(*collider, matrix);
    if (meets(shape)) hits.push_back({shape.center.z, collider});
  }
  std::ranges::sort(hits, [](const Hit& a, const Hit& b) {
    return a.depth != b.depth ? a.depth < b.depth : a.collider->age_ < b.collider->age_;
  });
  std::vector<Ref<Collider>> found;
  for (const Hit& hit : hits) found.push_back(*hit.collider);
  return found;
}

std::vector<Ref<Collider>> Collider::Overlap(const Box& box) { return Sweep(box, 1, 0); }

std::vector<Ref<Collider>> Collider::Sweep(const Box& box, float directionZ, float distance) {
  const Shape swept(box);
  const float way = directionZ < 0 ? -distance : distance;
  const float from = swept.center.z - swept.half.z + std::min(way, 0.0f);
  const float to = swept.center.z + swept.half.z + std::max(way, 0.0f);
  return FindWhere(&swept, [&](const Shape& other) {
    return other.center.z - other.half.z <= to && other.center.z + other.half.z >= from &&
           Overlap2D(swept, other);
  });
}

std::vector<Ref<Collider>> Collider::Ray(Vec3 from, Vec3 direction, float distance) {
  direction = glm::normalize(direction);
  return FindWhere(nullptr, [&](const Shape& box) {
    const Vec3 start(box.Inside(from - box.center), from.z - box.center.z);
    const Vec3 way(box.Inside(direction), direction.z);
    float enters = 0, leaves = distance;
    for (int axis = 0; axis < 3; ++axis) {
      if (way[axis] == 0) {
        if (std::abs(start[axis]) > box.half[axis]) return false;
        continue;
      }
      const float one = (-box.half[axis] - start[axis]) / way[axis];
      const float other = (box.half[axis] - start[axis]) / way[axis];
      enters = std::max(enters, std::min(one, other));
      leaves = std::min(leaves, std::max(one, other));
    }
    return enters <= leaves;
  });
}

std::vector<Ref<Collider>> Collider::Pick(Vec2 screenPoint) {
  if (!FindTagged("MainCamera")) return {};  // nobody sees the board
  const Camera& camera = Camera::Main();
  const Vec3 near = camera.ScreenToWorld(screenPoint, camera.nearest);
  const Vec3 far = camera.ScreenToWorld(screenPoint, camera.farthest);
  return Ray(near, far - near, glm::distance(near, far));
}
