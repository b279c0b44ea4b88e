#pragma once

#include "engine/Component.h"

class b2Body;
class b2Joint;

// A link of a chain: it falls, swings and can be pushed. The pins at a chain's ends are fixed
// bodies, which go where code or a tween puts their objects. Bodies pass through each other; joints
// alone hold them.
class RigidBody : public Component {
  COMPONENT(RigidBody, Component)

 public:
  void Push(Vec2 force);  // through its middle, for one fixed step

  bool fixed = false;
  float mass = 0.4f;
  float length = 0.1f;  // of the link, in world units: longer ones turn more slowly
  float damping = 1;    // how fast it comes to rest
  float gravity = 1;    // how much it falls

 private:
  friend class HingeJoint;
  friend class Physics;

  void OnEnable() override;
  void OnDisable() override;

  b2Body* body_ = nullptr;
};

// Holds its body to another one, about which it turns. Switched off, it lets go.
class HingeJoint : public Component {
  COMPONENT(HingeJoint, Component)

 public:
  Ref<RigidBody> connected;  // null: it holds nothing
  Vec2 anchor{0};            // on its own body, in that object's space
  Vec2 connectedAnchor{0};   // on the other one

 private:
  friend class RigidBody;

  void FixedUpdate() override;
  void OnDisable() override;
  void LetGo();

  b2Joint* joint_ = nullptr;
  Ref<RigidBody> held_;  // as the joint was made
  Vec2 heldAnchor_{0}, heldConnectedAnchor_{0};
};

// Moves all bodies of an App: App::State<Physics>().
class Physics {
 public:
  Physics();
  ~Physics();
  void Step(float seconds);

 private:
  friend class HingeJoint;
  friend class RigidBody;

  struct World;
  std::unique_ptr<World> world_;
};
