/*
 * Reactors push a body, set off an animator's trigger, or swap a material or picture. OnCreate
 * comes first: it fills in a target that isn't given and, for those that can be restored, stores
 * the state to go back to. React can then run repeatedly without touching what was stored, so
 * Restore leads back to the state at creation and not to that before the last React.
 */
#include "library/behaviours/Reactors.h"

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/RigidBody.h"
#include "engine/Sprite.h"

DESCRIBE(AbstractReactor, React)
DESCRIBE(AbstractRestorableReactor, Restore)
DESCRIBE(AddForceReactor, pushOrigin, forcePower, forceMode, applyForceTo, useGravity, isKinematic)
OPTIONAL(AddForceReactor, applyForceTo)
DESCRIBE(AnimatorTriggerReactor, triggerName, triggerIn)
OPTIONAL(AnimatorTriggerReactor, triggerIn)
DESCRIBE(ChangeMaterialReactor, newMaterial, replaceMaterialIn)
OPTIONAL(ChangeMaterialReactor, replaceMaterialIn)
DESCRIBE(ChangeMeshReactor, newMesh, replaceMeshIn)
OPTIONAL(ChangeMeshReactor, replaceMeshIn)

// ---- A push

void AddForceReactor::OnCreate() {
  if (!applyForceTo) applyForceTo = Get<RigidBody>();
  const SceneObject& object = applyForceTo->Owner();
  // The values follow the order of the fields in Rest. Place and rotation are those in the world,
  // while the scale is the object's own.
  rest = {object.WorldPosition(), object.scale, object.WorldRotation(), applyForceTo->fixed,
      applyForceTo->gravity};
}

// A body takes that over when it is switched on, and begins at rest.
void AddForceReactor::Change(bool isFixed, float gravity) {
  applyForceTo->SetEnabled(false);
  applyForceTo->fixed = isFixed;
  applyForceTo->gravity = gravity;
  applyForceTo->SetEnabled(true);
}

void AddForceReactor::React() {
  const float gravity = useGravity ? 1 : 0;
  // Without a difference the body isn't switched off and on, which would stop it; a second push
  // therefore adds to the motion of the first.
  if (applyForceTo->fixed != isKinematic || applyForceTo->gravity != gravity) {
    Change(isKinematic, gravity);
  }
  // As a Vec2 this drops z. A body right on the origin of the push has no way to go, and
  // normalising a zero vector would give NaN, but the change of gravity and isKinematic above
  // stays.
  const Vec2 way = applyForceTo->Owner().WorldPosition() - pushOrigin->WorldPosition();
  if (glm::length(way) == 0) return;

  // The body is pushed for one fixed step.
  float force = forcePower;
  // Force times step is the impulse, so a sudden push is divided by the step: 100 at a step of
  // 0.02 gives 5000. Modes for any mass multiply by it, as the body's motion divides by it again:
  // with mass 2, VelocityChange pushes with 10000, and the speed changes by 10000 * 0.02 / 2 =
  // 100.
  const bool isSudden = forceMode == ForceMode::Impulse || forceMode == ForceMode::VelocityChange;
  const bool isForAnyMass =
      forceMode == ForceMode::Acceleration || forceMode == ForceMode::VelocityChange;
  if (isSudden) force /= App::Current().fixedStep;
  if (isForAnyMass) force *= applyForceTo->mass;
  applyForceTo->Push(glm::normalize(way) * force);
}

void AddForceReactor::Restore() {
  SceneObject& object = applyForceTo->Owner();
  // The body stays off while its object is put back. Change then sets the stored fields and
  // switches it on, at rest in the old place.
  applyForceTo->SetEnabled(false);
  object.SetWorldPosition(rest->position);
  object.SetWorldRotation(rest->rotation);
  object.scale = rest->scale;
  Change(rest->isFixed, rest->gravity);
}

// ---- How it looks

void AnimatorTriggerReactor::OnCreate() {
  if (!triggerIn) triggerIn = Get<Animator>();
}
void AnimatorTriggerReactor::React() { triggerIn->Trigger(triggerName); }

void ChangeMaterialReactor::OnCreate() {
  if (!replaceMaterialIn) replaceMaterialIn = Get<Graphic>();
  // Read once, here: a material that something else sets later is lost on Restore.
  oldMaterial = replaceMaterialIn->material;
}
void ChangeMaterialReactor::React() { replaceMaterialIn->SetMaterial(newMaterial); }
void ChangeMaterialReactor::Restore() { replaceMaterialIn->SetMaterial(oldMaterial); }

void ChangeMeshReactor::OnCreate() {
  if (!replaceMeshIn) replaceMeshIn = Get<Sprite>();
  // The picture is remembered at creation, after the target has been settled, so it comes from the
  // sprite that React will change.
  oldMesh = replaceMeshIn->picture;
}
void ChangeMeshReactor::React() { replaceMeshIn->picture = newMesh; }
void ChangeMeshReactor::Restore() { replaceMeshIn->picture = oldMesh; }
