#pragma once

#include <string>

#include "engine/Component.h"

class Camera;
class Graphic;
class Material;
class Particles;
class Sprite;
class WidgetGraphic;

// Small things that layouts and scenes hang on their objects. Where one has `realtime`, it goes on
// while game time stands still.

// ---- Later

// Switches the other object off, and on again after a while.
class ActivateOtherObjectAfter : public Component {
  COMPONENT(ActivateOtherObjectAfter, Component)

 public:
  enum class DelayMode { FromCreation, FromStart };

 private:
  void OnCreate() override;
  void OnStart() override;
  void Update() override;

  Ref<SceneObject> other;
  float delay = 1;  // seconds
  bool realtime = true;
  DelayMode delayMode = DelayMode::FromCreation;
  double activationTime = 0;
};
NAMES(ActivateOtherObjectAfter::DelayMode, FromCreation, FromStart)

class DestroyAfter : public Component {
  COMPONENT(DestroyAfter, Component)

 private:
  void OnCreate() override;
  void Update() override;

  float delay = 1;  // seconds
  bool realtime = true;
  bool afterAttachedParticlesDuration = false;  // as long as the first ones below it take
  double destructionTime = 0;
};

// Its object goes as soon as no camera sees the sprite, by default the first one below it.
class DestroyIfNotRendered : public Component {
  COMPONENT(DestroyIfNotRendered, Component)

 private:
  void OnStart() override;
  void Update() override;

  Ref<Sprite> rend;
};

// ---- Turning

// Like the hand of a clock.
class ConstantStepRotation : public Component {
  COMPONENT(ConstantStepRotation, Component)

 private:
  void Update() override;

  bool realtime = false;
  float stepDuration = 0.1f;        // seconds
  float stepAngleOffset = 45;       // degrees
  Vec3 rotationDirection{0, 0, 1};  // about its own axes, -1 to 1 each
  double nextStepTime = 0;
};

// Keeps its face to the main camera, but for the axes that are fixed.
class RotateTowardsCamera : public Component {
  COMPONENT(RotateTowardsCamera, Component)

 private:
  void OnCreate() override;
  void Update() override;
  void FixedUpdate() override;
  void Turn();

  bool realtime = true;  // false: with the fixed steps
  bool fixRotationX = false, fixRotationY = false, fixRotationZ = false;
  Ref<Camera> camera;
  double nextTurnTime = 0;
};

// Turns once, when it is created, with its back to the camera.
class CameraFacing : public Component {
  COMPONENT(CameraFacing, Component)

 public:
  enum class Axis { Up, Down, Left, Right, Forward, Back };

 private:
  void OnCreate() override;

  Ref<Camera> referenceCamera;  // null: the main one
  bool reverseFace = false;     // with its face
  Axis axis = Axis::Up;         // of the camera, where its own head is
};
NAMES(CameraFacing::Axis, Up, Down, Left, Right, Forward, Back)

// ---- How it looks

// The picture runs over its widget like water.
class AnimateGraphicTextureOffset : public Component {
  COMPONENT(AnimateGraphicTextureOffset, Component)

 protected:
  virtual Graphic& Target() const;

 private:
  void Update() override;

  bool realtime = false;
  Vec2 textureOffsetPerSecond{0};  // 1 is the whole texture
  std::string propertyName = "_MainTex";
  double lastStepTime = 0;
};

// The same for whatever is drawn in the world.
class AnimateRendererTextureOffset : public AnimateGraphicTextureOffset {
  COMPONENT(AnimateRendererTextureOffset, AnimateGraphicTextureOffset)

 protected:
  Graphic& Target() const override;
};

// Whatever others do to what its object wears.
class ApplyMaterialsToRenderer : public Component {
  COMPONENT(ApplyMaterialsToRenderer, Component)

 private:
  void LateUpdate() override;

  Ref<Material> material;
};

// The picture beside it shines over what lies behind it, like the flare of a lens. How bright, lies
// halfway between these two.
class LensFlareBrightnessPerCameraAngle : public Component {
  COMPONENT(LensFlareBrightnessPerCameraAngle, Component)

 private:
  void OnCreate() override;

  float brightnessMin = 0, brightnessMax = 3;  // 1: the picture's own
};

class OverrideAnimatorSpeed : public Component {
  COMPONENT(OverrideAnimatorSpeed, Component)

 private:
  void OnCreate() override;

  float speed = 1;
};

// Keeps its object at that place among its siblings.
class SiblingIndexForcer : public Component {
  COMPONENT(SiblingIndexForcer, Component)

 private:
  void Update() override;

  int index = -1;  // the last one
};

// All particles below it go on while game time stands still.
class RealtimeParticleSystem : public Component {
  COMPONENT(RealtimeParticleSystem, Component)

 public:
  void Play();
  void Stop();  // and nothing of them is left

 private:
  void OnCreate() override;

  Ref<Particles> system;  // the one that it plays and stops
};
