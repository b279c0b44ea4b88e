/*
 * Carries out single animation steps on an object, from settings kept in the step. The base throws
 * for an action that a step doesn't offer, and each concrete step replaces the one it can do. A
 * step builds its timing with MakeTiming and passes its callback through End, which can block
 * input until the step is over. While the bot plays, End takes no lock, and several steps skip the
 * animation and call back at once.
 */
#include "presentation/TweenConfig.h"

#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/App.h"
#include "engine/Graphic.h"
#include "engine/Random.h"
#include "engine/Renderer.h"

DESCRIBE(TweenConfig, blockInputType, time, easeType, useCurve, curve)
DESCRIBE(MoveConfig, YType, ZType, YCurve, ZCurve)
DESCRIBE(LineMoveConfig)
DESCRIBE(SplineMoveConfig, startControllOffset, endControlOffset)
DESCRIBE(SplineMoveConfigModified)
DESCRIBE(RotateConfig, axis, angle)
DESCRIBE(RotateRandomConfig, minAngle, maxAngle, minAxis, maxAxis)
DESCRIBE(RotateToConfig)
DESCRIBE(ScaleConfig, targetScale)
DESCRIBE(FadeConfig, endAlpha)
DESCRIBE(ColorConfig, endColor)

// ---- What all steps share

static void ThrowWrongStep(const TweenConfig& step, const char* what) {
  throw std::logic_error("The step " + std::string(step.GetType().name) + " can't " + what);
}

// A LineMoveConfig that is asked to fade, for example, ends in such a default. It throws, so the
// caller doesn't wait for a callback that would never come.
void TweenConfig::Move(SceneObject&, Vec3, Action, bool) { ThrowWrongStep(*this, "move"); }
void TweenConfig::Fade(SceneObject&, Action, bool) { ThrowWrongStep(*this, "fade"); }
void TweenConfig::ChangeColor(SceneObject&, Action, bool) {
  ThrowWrongStep(*this, "change colours");
}
void TweenConfig::Scale(SceneObject&, Action, bool) { ThrowWrongStep(*this, "change a size"); }
void TweenConfig::Rotate(SceneObject&, std::optional<Vec3>, Action, bool) {
  ThrowWrongStep(*this, "turn");
}

bool TweenConfig::BotPlays() { return App::Current().instant; }

Timing TweenConfig::MakeTiming() const { return MakeTiming(easeType, curve); }
Timing TweenConfig::MakeTiming(TweenEaseType ease, const Curve& by) const {
  // The curve is passed by address, so `by` must not be a temporary. useCurve switches all the
  // axes of a MoveConfig at once.
  return {.seconds = time, .ease = ease, .curve = useCurve ? &by : nullptr};
}

Action TweenConfig::End(SceneObject& obj, Action callback) const {
  if (BotPlays() || blockInputType == BlockInputType::None) return callback;
  // Input is locked from here on, before the animation starts. The action below doesn't use the
  // lock, but its copy keeps the hold until the callback has run; without that capture it would
  // end with this function.
  const Hold lock = App::State<InputLocks>().Take(blockInputType, name);
  return Action(obj, [callback = std::move(callback), lock] { callback(); });
}

// ---- Flights

void MoveConfig::Move(SceneObject& obj, Vec3 destination, Action callback, bool) {
  // Three movements of equal length give each axis its own easing, which can bend the path. Only
  // the last carries the end, so the callback isn't run three times.
  MoveAxisTo(obj, 0, destination.x, MakeTiming());
  MoveAxisTo(obj, 1, destination.y, MakeTiming(YType, YCurve));
  MoveAxisTo(obj, 2, destination.z, MakeTiming(ZType, ZCurve), End(obj, std::move(callback)));
}

void LineMoveConfig::Move(SceneObject& obj, Vec3 destination, Action callback, bool) {
  MoveTo(obj, destination, MakeTiming(), End(obj, std::move(callback)));
}

static void DrawFlight(const Bezier& path, float seconds) {
  constexpr int pieces = 32;
  constexpr Color pink{1, 0, 0.8f}, green{0, 1, 0};
  for (int i = 0; i < pieces; ++i) {
    const auto part = static_cast<float>(i);
    DrawDebugLine(path.At(part / pieces), path.At((part + 1) / pieces), pink, seconds);
  }
  DrawDebugLine(path.start, path.startControl, green, seconds);
  DrawDebugLine(path.end, path.endControl, green, seconds);
}

void SplineMoveConfig::Move(SceneObject& obj, Vec3 destination, Action callback, bool) {
  if (BotPlays()) {
    obj.SetWorldPosition(destination);
    return callback();
  }
  const Bezier path = CreatePath(obj.WorldPosition(), destination);
  if (App::State<FlightLines>().areDrawn) DrawFlight(path, time + 1);  // and a look afterwards
  FollowPath(obj, path, MakeTiming(), End(obj, std::move(callback)));
}

Bezier SplineMoveConfig::CreatePath(Vec3 start, Vec3 dest) const {
  // From (0, 0, 0) to (10, 4, 0) without offsets, the control points are (5, 0, 0) and (10, 4, 0):
  // the object leaves along x and climbs later.
  const Vec3 halfWay((start.x + dest.x) / 2, start.y, start.z);
  return {start, halfWay + startControllOffset, dest + endControlOffset, dest};
}

Bezier SplineMoveConfigModified::CreatePath(Vec3 start, Vec3 dest) const {
  Bezier path = SplineMoveConfig::CreatePath(start, dest);
  // Applied on top of startControllOffset; both ends of the path stay where they are.
  path.startControl.x -= 4;
  return path;
}

// ---- Turns

float RotateConfig::AngleFrom(const SceneObject& obj, std::optional<Vec3> destination) const {
  // The distance to the destination corrects only a turn about z that has no curve. With an angle
  // of 360 and a destination of 0, an object at z 30 gets 360 + 30 = 390, and one at z 330 gets
  // 360 - 30 = 330.
  const bool isFlat = axis.x == 0 && axis.y == 0 && axis.z != 0;
  if (!destination || !isFlat || useCurve) return angle;
  const float closeness = std::abs(glm::dot(obj.WorldRotation(), FromEuler(*destination)));
  const float distance = glm::degrees(2 * std::acos(std::min(closeness, 1.0f)));
  return obj.WorldAngles().z < 180 ? angle + distance : angle - distance;
}

void RotateConfig::Rotate(
    SceneObject& obj, std::optional<Vec3> destination, Action callback, bool) {
  if (BotPlays()) {
    // Without a destination, the object keeps the rotation it has.
    if (destination) obj.SetAngles(*destination);
    return callback();
  }
  Action end = End(obj, std::move(callback));
  // An angle of 0 gives no turn of its own, so the object goes straight to the destination.
  if (angle == 0 && destination) {
    TurnTo(obj, *destination, Space::Local, MakeTiming(), std::move(end));
    return;
  }

  const float turn = AngleFrom(obj, destination);
  // An unchanged angle means that no distance was worked in, so a short turn to the destination
  // follows the main one.
  if (destination && turn == angle) {
    constexpr float snapSeconds = 0.1f;  // it may have stopped anywhere
    // The callback runs before that short turn and may remove the object, hence the Ref and its
    // check.
    end = Action(obj, [object = Ref(obj), to = *destination, end = std::move(end)] {
      end();
      if (object) TurnTo(object, to, Space::Local, {.seconds = snapSeconds});
    });
  }
  TurnBy(obj, axis, turn, Space::Local, MakeTiming(), std::move(end));
}

void RotateRandomConfig::Rotate(
    SceneObject& obj, std::optional<Vec3> destination, Action callback, bool isUI) {
  // Overwrites the axis and angle of the step itself, which the base then reads. This comes before
  // the base asks about the bot, so random numbers are drawn in either case.
  GenerateRandomValues();
  RotateConfig::Rotate(obj, destination, std::move(callback), isUI);
}

void RotateRandomConfig::GenerateRandomValues() {
  Random& random = App::State<Random>();
  for (int i = 0; i < 3; ++i) axis[i] = random.Between(minAxis[i], maxAxis[i]);
  angle = random.Between(minAngle, maxAngle);
}

void RotateToConfig::Rotate(
    SceneObject& obj, std::optional<Vec3> destination, Action callback, bool) {
  // Without a destination, the goal is the rotation the object already has.
  TurnTo(obj, destination.value_or(obj.Angles()), Space::Local, MakeTiming(),
      End(obj, std::move(callback)));
}

// ---- Sizes and colours. While the bot plays, nobody sees them.

void ScaleConfig::Scale(SceneObject& obj, Action callback, bool) {
  // The size stays as it was; later code can't count on targetScale having been reached.
  if (BotPlays()) return callback();
  ScaleTo(obj, targetScale, MakeTiming(), End(obj, std::move(callback)));
}

static void Tint(
    SceneObject& obj, bool isUI, Color color, ColorPart part, Timing timing, Action end) {
  // An interface object is coloured through its Graphic, so it needs one.
  if (isUI) {
    TintTo(obj.Get<Graphic>(), color, part, timing, std::move(end));
  } else {
    TintTo(obj, color, part, timing, std::move(end));
  }
}

void FadeConfig::Fade(SceneObject& obj, Action callback, bool isUI) {
  if (BotPlays()) return callback();
  // Only the alpha is applied; the white is a filler.
  Tint(obj, isUI, {1, 1, 1, endAlpha}, ColorPart::Alpha, MakeTiming(),
      End(obj, std::move(callback)));
}

void ColorConfig::ChangeColor(SceneObject& obj, Action callback, bool isUI) {
  if (BotPlays()) return callback();
  Tint(obj, isUI, endColor, ColorPart::All, MakeTiming(), End(obj, std::move(callback)));
}
