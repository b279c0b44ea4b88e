/*
 * Small behaviours that act on their own object or on one tied to it: they switch or destroy it
 * after a while, turn it, slide its texture, or hold a material, a speed or a place among
 * siblings. Those that wait work out a due time and compare it with the clock in Update. Both
 * times come from TimeOf with the same `realtime`, so that flag must not change while one is
 * waiting. Settings that others may undo are checked again and again, the rest are made once in
 * OnCreate.
 */
#include "library/behaviours/SceneBehaviours.h"

#include <algorithm>
#include <limits>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/Log.h"
#include "engine/Particles.h"
#include "engine/Sprite.h"
#include "engine/WidgetGraphic.h"

DESCRIBE(ActivateOtherObjectAfter, other, delay, realtime, delayMode)
OPTIONAL(ActivateOtherObjectAfter, other)
DESCRIBE(DestroyAfter, delay, realtime, afterAttachedParticlesDuration)
DESCRIBE(DestroyIfNotRendered, rend)
OPTIONAL(DestroyIfNotRendered, rend)
DESCRIBE(ConstantStepRotation, realtime, stepDuration, stepAngleOffset, rotationDirection)
DESCRIBE(RotateTowardsCamera, realtime, fixRotationX, fixRotationY, fixRotationZ)
DESCRIBE(CameraFacing, referenceCamera, reverseFace, axis)
OPTIONAL(CameraFacing, referenceCamera)
DESCRIBE(AnimateGraphicTextureOffset, realtime, textureOffsetPerSecond, propertyName)
DESCRIBE(AnimateRendererTextureOffset)
DESCRIBE(ApplyMaterialsToRenderer, material)
DESCRIBE(LensFlareBrightnessPerCameraAngle, brightnessMin, brightnessMax)
DESCRIBE(OverrideAnimatorSpeed, speed)
DESCRIBE(SiblingIndexForcer, index)
DESCRIBE(RealtimeParticleSystem, system, Play, Stop)

static double TimeOf(bool realtime) {
  const App& app = App::Current();
  return realtime ? app.realNow : app.now;
}

// ---- Later

void ActivateOtherObjectAfter::OnCreate() {
  if (other) other->SetActive(false);
  activationTime = TimeOf(realtime) + delay;
}

void ActivateOtherObjectAfter::OnStart() {
  // In this mode the delay counts from here, and the time that OnCreate worked out is dropped.
  if (delayMode == DelayMode::FromStart) activationTime = TimeOf(realtime) + delay;
}

void ActivateOtherObjectAfter::Update() {
  if (TimeOf(realtime) < activationTime) return;
  if (other) other->SetActive(true);
  // Having done its work it switches itself off. Otherwise it would turn the other object on again
  // after somebody had turned it off.
  SetEnabled(false);
}

void DestroyAfter::OnCreate() {
  const Ref particles = FindBelow<Particles>();
  // The duration of the particles replaces the configured delay. Where none are found, the delay
  // stands.
  if (afterAttachedParticlesDuration && particles) delay = particles->duration;
  destructionTime = TimeOf(realtime) + delay;
}

void DestroyAfter::Update() {
  if (TimeOf(realtime) >= destructionTime) Owner().Destroy();
}

// Projects the four corners of the sprite onto the screen and tests whether the upright box around
// them overlaps it. For a tilted sprite that box is larger than the sprite itself, so it can count
// as seen when just a corner of the box reaches the screen. What stands in front of the sprite
// plays no part.
static bool IsSeenBy(const Camera& camera, const Sprite& sprite) {
  const bool isLookedAt = std::ranges::count(camera.layers, sprite.Owner().layer) > 0;
  if (!camera.IsRunning() || !isLookedAt) return false;
  const Rect bounds = sprite.Bounds();
  // The limits start the wrong way round, so that the first corner replaces both.
  Vec2 low(std::numeric_limits<float>::max()), high(-low);
  for (const Vec2 corner : {Vec2(bounds.x, bounds.y), Vec2(bounds.Right(), bounds.y),
           Vec2(bounds.x, bounds.Top()), Vec2(bounds.Right(), bounds.Top())}) {
    const Vec2 seen = camera.WorldToScreen(sprite.Owner().ToWorld(Vec3(corner, 0)));
    low = glm::min(low, seen), high = glm::max(high, seen);
  }
  const Vec2 screen = camera.PixelSize();
  // Touching the edge isn't enough: a box from -20 to 0 across is out of sight, one from -20 to 5
  // is in sight.
  return high.x > 0 && high.y > 0 && low.x < screen.x && low.y < screen.y;
}

void DestroyIfNotRendered::OnStart() {
  if (!rend) rend = FindBelow<Sprite>();
  if (rend) return;
  LogWarning("DestroyIfNotRendered couldn't find renderer!");
  // The behaviour goes and its object stays. If it remained, Update would take the missing sprite
  // for an unseen one and destroy the object.
  Owner().Remove(*this);
}

void DestroyIfNotRendered::Update() {
  const auto sees = [this](const Ref<Camera>& camera) { return IsSeenBy(*camera, *rend); };
  // A sprite that is gone or not running counts as unseen, whatever the cameras show.
  const bool isSeen =
      rend && rend->IsRunning() && std::ranges::any_of(FindAllInWorld<Camera>(), sees);
  if (!isSeen) Owner().Destroy();
}

// ---- Turning

void ConstantStepRotation::Update() {
  const double now = TimeOf(realtime);
  if (now <= nextStepTime) return;
  // The next step is counted from this frame, not from the time that was due, so missed steps
  // aren't made up for: with 0.1 seconds, a step made at 0.13 puts the next one after 0.23.
  nextStepTime = now + stepDuration;
  // The clamp makes this a direction and not a factor: a 2 about z with an offset of 45 still
  // turns by 45 degrees.
  const Vec3 direction = glm::clamp(rotationDirection, Vec3(-1), Vec3(1));
  Owner().rotation = Owner().rotation * FromEuler(direction * stepAngleOffset);
}

void RotateTowardsCamera::OnCreate() { camera = Camera::Main(); }

void RotateTowardsCamera::Update() {
  constexpr double interval = 0.02;
  const double now = TimeOf(true);
  // With `realtime` the turn is made here, at most once in 0.02 seconds; without it FixedUpdate
  // does it. The two conditions exclude each other, so the object is never turned by both.
  if (!realtime || now < nextTurnTime) return;
  nextTurnTime = now + interval;
  Turn();
}

void RotateTowardsCamera::FixedUpdate() {
  if (!realtime) Turn();
}

// Looks along a direction. A head that lies on that line says nothing: then it is up.
static Quat Looking(Vec3 direction, Vec3 head) {
  const Vec3 forward = glm::normalize(direction);
  // The cross product of two parallel or opposite directions has no length, and no rotation could
  // be built from them.
  if (glm::length(glm::cross(forward, head)) < 0.001f) head = Vec3(0, 1, 0);
  return glm::quatLookAtLH(forward, head);
}

void RotateTowardsCamera::Turn() {
  const Vec3 way = camera->Owner().WorldPosition() - Owner().WorldPosition();
  // A camera at the very same spot gives no direction, and normalizing a zero vector would divide
  // by zero.
  if (glm::length(way) == 0) return;
  const Vec3 before = Owner().WorldAngles();
  Vec3 angles = ToEuler(Looking(way, Vec3(0, 1, 0)));
  // Fixed axes get back the world angle from before. With x and z fixed, the object follows the
  // camera about y alone.
  if (fixRotationX) angles.x = before.x;
  if (fixRotationY) angles.y = before.y;
  if (fixRotationZ) angles.z = before.z;
  Owner().SetWorldAngles(angles);
}

static Vec3 DirectionOf(CameraFacing::Axis axis) {
  switch (axis) {
    case CameraFacing::Axis::Up: return {0, 1, 0};
    case CameraFacing::Axis::Down: return {0, -1, 0};
    case CameraFacing::Axis::Left: return {-1, 0, 0};
    case CameraFacing::Axis::Right: return {1, 0, 0};
    case CameraFacing::Axis::Forward: return {0, 0, 1};
    case CameraFacing::Axis::Back: return {0, 0, -1};
  }
  // Reached only by a value outside the enumeration, which is treated as Up.
  return {0, 1, 0};
}

void CameraFacing::OnCreate() {
  if (!referenceCamera) referenceCamera = Camera::Main();
  const Quat view = referenceCamera->Owner().WorldRotation();
  const Vec3 direction(0, 0, reverseFace ? 1 : -1);
  // The camera's rotation counts here, not its position, so objects in different places turn the
  // same way. Forward and Back lie on the line of sight itself, so for them Looking falls back to
  // the world's up.
  Owner().SetWorldRotation(Looking(view * direction, view * DirectionOf(axis)));
}

// ---- How it looks

Graphic& AnimateGraphicTextureOffset::Target() const { return Get<WidgetGraphic>(); }
// Just the target differs from the base class, whose Update does the moving for both.
Graphic& AnimateRendererTextureOffset::Target() const { return Get<Graphic>(); }

void AnimateGraphicTextureOffset::Update() {
  const double now = TimeOf(true);
  const double step = realtime ? now - lastStepTime : App::Current().frameTime;
  lastStepTime = now;
  Material& material = Target().OwnMaterial();
  // The offset grows by time, not by frames: 0.5 per second and a step of 0.02 seconds add 0.01.
  material.SetTextureOffset(propertyName,
      material.TextureOffset(propertyName) + static_cast<float>(step) * textureOffsetPerSecond);
}

void ApplyMaterialsToRenderer::LateUpdate() {
  Graphic& renderer = Get<Graphic>();
  // Comparing first means that the material is set again only when something has replaced it.
  if (renderer.material != material) renderer.SetMaterial(material);
}

void LensFlareBrightnessPerCameraAngle::OnCreate() {
  Material& light = Get<Graphic>().OwnMaterial();
  light.shader = "Flare";
  // The middle of the range is set once: the defaults 0 and 3 give 1.5.
  light.SetFloat("_Brightness", (brightnessMax + brightnessMin) * 0.5f);
}

void OverrideAnimatorSpeed::OnCreate() {
  if (Animator* animator = Find<Animator>()) animator->speed = speed;
}

void SiblingIndexForcer::Update() {
  const int last = Owner().Parent()->ChildCount() - 1;
  // A negative index means the last place, and one that is too large is cut down to it: among five
  // siblings -1 and 9 both give 4, while 2 stays 2. The object needs a parent for this.
  const int wanted = index < 0 ? last : std::min(index, last);
  if (Owner().SiblingIndex() != wanted) Owner().SetSiblingIndex(wanted);
}

void RealtimeParticleSystem::OnCreate() {
  // The flag is set once, so particles that are added below later keep their own setting.
  for (const auto& particles : Owner().FindAllBelow<Particles>(true)) particles->realTime = true;
}

void RealtimeParticleSystem::Play() { system->Play(); }
void RealtimeParticleSystem::Stop() {
  system->Stop();
  system->Clear();
}
