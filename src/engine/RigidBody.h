#pragma once

#include "engine/Component.h"

class HingeJoint;

// A link of a chain: it falls, swings and is pushed. The pins at a chain's ends are fixed bodies,
// which go where code or a tween puts their objects. Bodies touch nothing; joints alone hold them.
class RigidBody : public Component {
  COMPONENT(RigidBody, Component)

 public:
  void Push(Vec2 force);  // for one fixed step, in the middle

  bool fixed = false;
  Vec2 size{0.2f, 0.1f};  // world units
  float mass = 1;
  float damping = 0.5f;  // of its speed, a second
  float gravity = 1;     // how much it falls

 private:
  friend class Physics;
  void OnEnable() override;
  void OnDisable() override;
};

// Holds its body to another one, around which it turns. Switched off, it lets go.
class HingeJoint : public Component {
  COMPONENT(HingeJoint, Component)

 public:
  Ref<RigidBody> connected;  // null: it holds nothing
  Vec2 anchor{0};            // on its own body, in that object's space
  Vec2 connectedAnchor{0};   // on the other one

 private:
  friend class Physics;
  void OnEnable() override;
  void OnDisable() override;
};
