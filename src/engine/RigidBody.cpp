/*
 * Runs a Box2D world beside the tree of scene objects and carries places between the two. A step
 * first takes the objects' places over into the bodies, lets the world run, and then writes the
 * results back to the objects whose bodies aren't fixed. A body is in the world only while its
 * component is enabled. Joints are made and renewed in the fixed update, as both bodies must be
 * there first, and each one points back to its component, so that a leaving body can make it let
 * go.
 */
#include "engine/RigidBody.h"

#include <box2d/box2d.h>

#include <algorithm>

#include "engine/App.h"

DESCRIBE(RigidBody, fixed, mass, length, damping, gravity)
DESCRIBE(HingeJoint, connected, anchor, connectedAnchor)
OPTIONAL(HingeJoint, connected)

static b2Vec2 ToBox(Vec2 vector) { return {vector.x, vector.y}; }

struct Physics::World {
  b2World world{{0, -9.81f}};
  std::vector<RigidBody*> bodies;
};

Physics::Physics() : world_(std::make_unique<World>()) {
  world_->world.SetAutoClearForces(false);  // a push acts in all parts of a step
}
Physics::~Physics() = default;

void Physics::Step(float seconds) {
  if (world_->bodies.empty()) return;
  constexpr float jump = 1;  // farther than that in a step, a pin was not moved but put elsewhere
  for (const RigidBody* body : world_->bodies) {
    b2Body& moved = *body->body_;
    const SceneObject& object = body->Owner();
    const Vec2 place = object.WorldPosition();
    const b2Vec2 way = ToBox(place) - moved.GetPosition();
    // A fixed body gets the speed that brings it to its object by the end of the step: 0.2 units
    // in 0.02 seconds make 10 per second. Its joints so feel a motion and not a jump. With no way
    // to go the speed becomes zero, which ends the last motion.
    if (body->fixed && way.Length() < jump) {
      moved.SetLinearVelocity(1 / seconds * way);
    } else if (way.Length() > 0.001f) {
      // Smaller differences come from rounding on the way through the parents, and would otherwise
      // set the body anew in each step.
      moved.SetTransform(ToBox(place), glm::radians(object.WorldAngles().z));
    }
  }

  // In longer steps the links of a chain that is pulled away begin to spin, and it never holds again.
  constexpr int parts = 10;
  for (int i = 0; i < parts; ++i) world_->world.Step(seconds / parts, 8, 3);
  // Needed since the world doesn't clear them itself: pushes would add up from step to step.
  world_->world.ClearForces();

  for (const RigidBody* body : world_->bodies) {
    if (body->fixed) continue;
    SceneObject& object = body->Owner();
    const b2Vec2 place = body->body_->GetPosition();
    object.SetWorldPosition({place.x, place.y, object.WorldPosition().z});
    object.SetWorldAngles({0, 0, glm::degrees(body->body_->GetAngle())});
  }
}

// ---- Bodies

void RigidBody::OnEnable() {
  Physics::World& physics = *App::State<Physics>().world_;
  // Apart from `fixed`, which Step reads too, the settings reach the body only here: a later
  // change counts from the next time it is enabled.
  b2BodyDef definition;
  definition.type = fixed ? b2_kinematicBody : b2_dynamicBody;
  definition.position = ToBox(Owner().WorldPosition());
  definition.angle = glm::radians(Owner().WorldAngles().z);
  definition.linearDamping = definition.angularDamping = damping;
  definition.gravityScale = gravity;
  definition.allowSleep = false;
  body_ = physics.world.CreateBody(&definition);
  // The body has no shapes to get its mass from. It turns like a thin rod about its middle: 0.4 *
  // 0.1 * 0.1 / 12 is about 0.00033.
  const b2MassData inertia{mass, {0, 0}, mass * length * length / 12};
  body_->SetMassData(&inertia);
  physics.bodies.push_back(this);
}

void RigidBody::OnDisable() {
  for (b2JointEdge* edge = body_->GetJointList(); edge;) {
    auto& joint = *reinterpret_cast<HingeJoint*>(edge->joint->GetUserData().pointer);
    // Go on before letting go: the edge is part of the joint and is freed with it.
    edge = edge->next;
    joint.LetGo();
  }
  Physics::World& physics = *App::State<Physics>().world_;
  std::erase(physics.bodies, this);
  // Comes after the joints, as Box2D destroys those still attached along with the body, and their
  // components would keep dead pointers.
  physics.world.DestroyBody(std::exchange(body_, nullptr));
}

void RigidBody::Push(Vec2 force) {
  if (body_) body_->ApplyForceToCenter(ToBox(force), true);
}

// ---- Joints

void HingeJoint::FixedUpdate() {
  // A joint dropped because the other body left has no `joint_`, so it is made again here once
  // that body is back.
  if (joint_ && held_ == connected && heldAnchor_ == anchor &&
      heldConnectedAnchor_ == connectedAnchor) {
    return;
  }
  LetGo();
  const RigidBody& own = Get<RigidBody>();
  if (!own.body_ || !connected || !connected->body_) return;

  b2RevoluteJointDef definition;
  definition.bodyA = connected->body_;
  definition.bodyB = own.body_;
  // Box2D knows no scale, so the anchors are scaled here: 0.5 on an object of scale 2 lies 1 from
  // its middle.
  definition.localAnchorA = ToBox(connectedAnchor * Vec2(connected->Owner().WorldScale()));
  definition.localAnchorB = ToBox(anchor * Vec2(Owner().WorldScale()));
  definition.userData.pointer = reinterpret_cast<uintptr_t>(this);
  joint_ = App::State<Physics>().world_->world.CreateJoint(&definition);
  held_ = connected;
  heldAnchor_ = anchor;
  heldConnectedAnchor_ = connectedAnchor;
}

void HingeJoint::OnDisable() { LetGo(); }

void HingeJoint::LetGo() {
  if (joint_) App::State<Physics>().world_->world.DestroyJoint(std::exchange(joint_, nullptr));
}
