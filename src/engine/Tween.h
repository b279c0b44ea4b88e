#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/Component.h"
#include "engine/Ease.h"

class Curve;
class Graphic;
struct RunningTween;
class Widget;

// Changes that take time: flights, turns, fades.
//
// Each starts from the value of the moment and ends exactly on its target; then its completion
// runs, which may start and cancel tweens, also those of its own object. Cancelled, or with its
// target gone, it ends silently and drops its callbacks at once, and with them the holds that they
// keep. Of several tweens on one property the last write wins. While the bot plays, all of it
// happens inside the call that starts it.

enum class Loop { Once, ThereAndBack, Endless };  // Endless goes back and forth

struct Timing {
  float seconds = 0;
  TweenEaseType ease = TweenEaseType::linear;
  const Curve* curve = nullptr;  // in place of `ease`; it outlives the tween
  float delay = 0;
  Loop loop = Loop::Once;
  bool realTime = false;
  Action eachFrame = {};  // for what follows the movement: runs after each of its steps
};

enum class Space { Local, World };
enum class ColorPart { All, Rgb, Alpha };

// For who wants to cancel one tween, or ask for it.
class Tween {
 public:
  void Cancel();  // without its completion
  bool IsRunning() const;

 private:
  friend class Tweens;
  std::weak_ptr<RunningTween> running_;
};

Tween MoveTo(Ref<SceneObject> object, Vec3 worldTarget, Timing timing, Action landed = {});
Tween MoveAxisTo(
    Ref<SceneObject> object, int axis, float worldTarget, Timing timing, Action landed = {});
Tween MoveAnchoredTo(Ref<Widget> widget, Vec2 target, Timing timing, Action landed = {});

// Along a cubic Bezier curve; the eased fraction is that of its length.
struct Bezier {
  Vec3 start{0}, startControl{0}, endControl{0}, end{0};

  Vec3 At(float fraction) const;
};
Tween FollowPath(Ref<SceneObject> object, Bezier worldPath, Timing timing, Action landed = {});

// To angles in degrees, the shortest way on each axis.
Tween TurnTo(Ref<SceneObject> object, Vec3 angles, Space space, Timing timing, Action landed = {});
// By degrees about an axis, also more than once around.
Tween TurnBy(Ref<SceneObject> object, Vec3 axis, float degrees, Space space, Timing timing,
    Action landed = {});

Tween ScaleTo(Ref<SceneObject> object, Vec3 target, Timing timing, Action landed = {});

// The colour of everything that the object and those below it draw.
Tween TintTo(
    Ref<SceneObject> object, Color target, ColorPart part, Timing timing, Action landed = {});
// The same for this one alone.
Tween TintTo(Ref<Graphic> graphic, Color target, ColorPart part, Timing timing, Action landed = {});

// A number on its way from one value to another, handed over each frame.
Tween ChangeValue(const Object& owner, float from, float to, Callback<float> step, Timing timing,
    Action landed = {});

void DropTweens(const SceneObject& object);  // all of them, without their completions

// All tweens of an App, in the order in which they began.
class Tweens {
 public:
  // What all the functions above stand on: hands `step` the eased fraction, ending on exactly 1.
  Tween Run(const Object& target, Timing timing, std::function<void(float)> step, Action landed);
  void Drop(const Object& target);
  void DropMissing();  // objects have gone: their tweens let go at once
  void Step(float gameSeconds, float realSeconds);
  static void End(RunningTween& tween);  // without its completion

 private:
  std::vector<std::shared_ptr<RunningTween>> running_;
};
