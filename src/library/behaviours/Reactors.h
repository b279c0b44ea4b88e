#pragma once

#include <optional>
#include <string>

#include "engine/Component.h"

class Animator;
class Graphic;
class Material;
class Picture;
class RigidBody;
class Sprite;

// Something that a button, a clip or an event sets going: "AnimatorTriggerReactor.React".
class AbstractReactor : public Component {
  COMPONENT(AbstractReactor, Component)

 public:
  virtual void React() = 0;
};

class AbstractRestorableReactor : public AbstractReactor {
  COMPONENT(AbstractRestorableReactor, AbstractReactor)

 public:
  virtual void Restore() = 0;  // as it was when it was created
};

// What each of them acts on is, if not given, the one on its own object.

class AddForceReactor : public AbstractRestorableReactor {
  COMPONENT(AddForceReactor, AbstractRestorableReactor)

 public:
  enum class ForceMode { Force, Acceleration, Impulse, VelocityChange };
  void React() override;
  void Restore() override;

 private:
  void OnCreate() override;
  void Change(bool isFixed, float gravity);

  Ref<SceneObject> pushOrigin;  // it pushes away from there
  float forcePower = 100;
  ForceMode forceMode = ForceMode::Impulse;
  Ref<RigidBody> applyForceTo;
  bool useGravity = false, isKinematic = false;  // from the first push on

  struct Rest {
    Vec3 position, scale;
    Quat rotation;
    bool isFixed;
    float gravity;
  };
  std::optional<Rest> rest;
};
NAMES(AddForceReactor::ForceMode, Force, Acceleration, Impulse, VelocityChange)

class AnimatorTriggerReactor : public AbstractReactor {
  COMPONENT(AnimatorTriggerReactor, AbstractReactor)

 public:
  void React() override;

 private:
  void OnCreate() override;

  std::string triggerName;
  Ref<Animator> triggerIn;
};

class ChangeMaterialReactor : public AbstractRestorableReactor {
  COMPONENT(ChangeMaterialReactor, AbstractRestorableReactor)

 public:
  void React() override;
  void Restore() override;

 private:
  void OnCreate() override;

  Ref<Material> newMaterial;
  Ref<Graphic> replaceMaterialIn;
  Ref<Material> oldMaterial;
};

// A sprite's shape is its picture.
class ChangeMeshReactor : public AbstractRestorableReactor {
  COMPONENT(ChangeMeshReactor, AbstractRestorableReactor)

 public:
  void React() override;
  void Restore() override;

 private:
  void OnCreate() override;

  Ref<Picture> newMesh;
  Ref<Sprite> replaceMeshIn;
  Ref<Picture> oldMesh;
};
