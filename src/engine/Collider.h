#pragma once

#include <vector>

#include "engine/Component.h"

// A box in the world that is turned about z alone.
struct Box {
  Vec3 center{0};
  Vec3 size{1};
  float angle = 0;  // degrees, counter-clockwise
};

// The shape of an object for taps and for the question what lies on what. It moves with its object,
// and counts from the moment it is switched on until the moment it is switched off.
//
// All answers come in one order: nearer to the viewer first, then the older one. A card that turns
// over keeps its full width.
class Collider : public Component {
  COMPONENT(Collider, Component)

 public:
  static std::vector<Ref<Collider>> Overlap(const Box& box);
  // What the box meets on its way along z (1 away from the viewer, -1 towards), also at its start.
  static std::vector<Ref<Collider>> Sweep(const Box& box, float directionZ, float distance);
  static std::vector<Ref<Collider>> Ray(Vec3 from, Vec3 direction, float distance);
  // What the main camera shows at a pixel, whatever widgets lie above it.
  static std::vector<Ref<Collider>> Pick(Vec2 screenPoint);

  Box WorldBox() const;

  Vec3 center{0};
  Vec3 size{1, 1, 0.01f};

 private:
  struct Shape;
  static bool Overlap2D(const Shape& a, const Shape& b);
  template <class F>
  static std::vector<Ref<Collider>> FindWhere(const Shape* near, F meets);

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

  int age_ = 0;  // a later one has a higher number
};
