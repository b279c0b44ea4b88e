/*
 * Runs movements, turns, scalings, tints and number changes over time. Functions such as MoveTo
 * wrap the change in a step, which takes the covered part of the way, and hand it to Tweens::Run.
 * Tweens::Step then adds the frame's seconds, turns the time into a part, calls the step and, at
 * the end, the completion. The list owns the tweens, while a Tween handle holds its own weakly.
 * End only marks a tween and frees what it holds; the entry goes at the end of Step, so places in
 * the list hold while callbacks start or end tweens.
 */
#include "engine/Tween.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/App.h"
#include "engine/Curve.h"
#include "engine/Graphic.h"
#include "engine/Widget.h"

struct RunningTween {
  AnyRef target;
  Timing timing;
  std::function<void(float)> step;
  Action landed;
  float time = 0;  // below 0 while its delay runs
  bool over = false;
};

// The value stays where the last step left it, and the completion is not called.
void Tween::Cancel() {
  if (const auto running = running_.lock()) Tweens::End(*running);
}

bool Tween::IsRunning() const {
  const auto running = running_.lock();
  return running && !running->over;
}

// ---- All tweens

static float EasedFraction(const Timing& timing, float fraction) {
  // The ends bypass the curve, so a tween starts and lands exactly, whatever the curve gives
  // there.
  if (fraction == 0 || fraction == 1) return fraction;
  return timing.curve ? timing.curve->At(fraction) : Eased(timing.ease, fraction);
}

// The part of the way that is covered after a time; on its way back the movement runs in reverse.
static float CoveredPart(const Timing& timing, float time) {
  // No duration counts as two ways: Once is cut to 1, the target, and the looping kinds come out
  // at 0, the start.
  const float ways = timing.seconds > 0 ? time / timing.seconds : 2;
  if (timing.loop == Loop::Once) return EasedFraction(timing, std::min(ways, 1.0f));
  // Two ways make one round: with 2 seconds, a time of 3 is 1.5 ways and gives 0.5, halfway back.
  const float turn = timing.loop == Loop::Endless ? std::fmod(ways, 2.0f) : std::min(ways, 2.0f);
  return EasedFraction(timing, turn > 1 ? 2 - turn : turn);
}

void Tweens::End(RunningTween& tween) {
  tween.over = true;
  const auto step = std::move(tween.step);  // what they hold goes when the tween is marked
  const Action landed = std::move(tween.landed);
}

Tween Tweens::Run(
    const Object& target, Timing timing, std::function<void(float)> step, Action landed) {
  if (timing.eachFrame) {
    step = [step = std::move(step), then = std::exchange(timing.eachFrame, {})](float part) {
      step(part);
      then();
    };
  }
  // Jumps to the end: 1 for Once, 0 for ThereAndBack, which ends where it began. The delay is
  // skipped, and the completion runs before the caller has the handle, which is empty.
  if (App::Current().instant) {
    if (timing.loop == Loop::Endless) return {};
    Guarded(target, [&] { step(timing.loop == Loop::Once ? 1 : 0); });
    step = nullptr;  // what it holds is free when the completion runs
    landed();
    return {};
  }
  // The time begins at minus the delay: with 0.5 and frames of 0.2 seconds, the first step comes
  // in the third frame, at 0.1.
  auto tween = std::make_shared<RunningTween>(
      RunningTween{AnyRef(target), timing, std::move(step), std::move(landed), -timing.delay});
  running_.push_back(tween);
  Tween handle;
  handle.running_ = tween;
  return handle;
}

// A component's tweens are those of its object, too.
static bool IsOf(const AnyRef& target, const Object& object) {
  const Object* of = target.GetObject();
  if (of == &object) return true;
  return of && of->GetType().Is(Component::type) &&
         &static_cast<const Component*>(of)->Owner() == &object;
}

void Tweens::Drop(const Object& target) {
  for (size_t i = 0; i < running_.size(); ++i) {
    const auto tween = running_[i];
    if (!tween->over && IsOf(tween->target, target)) End(*tween);
  }
}

void Tweens::DropMissing() {
  for (size_t i = 0; i < running_.size(); ++i) {
    const auto tween = running_[i];
    if (!tween->over && !tween->target) End(*tween);
  }
}

void Tweens::Step(float gameSeconds, float realSeconds) {
  // Completions and steps may start tweens, which join in the next frame, and end any of them.
  for (size_t i = 0, count = running_.size(); i < count; ++i) {
    // A copy of the pointer, since a callback may add to running_ and so move its entries.
    const auto tween = running_[i];
    if (!tween->target) End(*tween);
    if (tween->over) continue;
    const Timing& timing = tween->timing;
    tween->time += timing.realTime ? realSeconds : gameSeconds;
    if (tween->time < 0) continue;

    auto step = std::move(tween->step);  // it may end its own tween
    const float part = CoveredPart(timing, tween->time);
    Guarded(*tween->target.GetObject(), [&] { step(part); });
    if (tween->over) continue;
    tween->step = std::move(step);

    const float length = timing.loop == Loop::ThereAndBack ? 2 * timing.seconds : timing.seconds;
    if (timing.loop == Loop::Endless || tween->time < length) continue;
    // Taken out first, because End would drop it uncalled. End comes before the call, so the
    // completion finds the tween over and its step freed.
    const Action landed = std::move(tween->landed);
    End(*tween);
    landed();
  }
  std::erase_if(running_, [](const auto& tween) { return tween->over; });
}

void DropTweens(const SceneObject& object) { App::State<Tweens>().Drop(object); }

// ---- Places

// Back and bouncing eases go beyond both ends, but 1 is exactly the target.
template <class T>
static T Between(const T& from, const T& to, float part) {
  return part == 1 ? to : from + (to - from) * part;
}

template <class Step>
static Tween Run(const Object& target, const Timing& timing, Step step, Action landed) {
  return App::State<Tweens>().Run(target, timing, std::move(step), std::move(landed));
}

// The start is taken at the call, before any delay. If something else moves the object meanwhile,
// the first step brings it back.
Tween MoveTo(Ref<SceneObject> object, Vec3 target, Timing timing, Action landed) {
  return Run(
      *object, timing,
      [object, from = object->WorldPosition(), target](
          float part) { object->SetWorldPosition(Between(from, target, part)); },
      std::move(landed));
}

Tween MoveAxisTo(Ref<SceneObject> object, int axis, float target, Timing timing, Action landed) {
  return Run(
      *object, timing,
      [object, axis, from = object->WorldPosition()[axis], target](float part) {
        // The other two axes are read anew in each step, so tweens of different axes can run on
        // one object together.
        Vec3 position = object->WorldPosition();
        position[axis] = Between(from, target, part);
        object->SetWorldPosition(position);
      },
      std::move(landed));
}

Tween MoveAnchoredTo(Ref<Widget> widget, Vec2 target, Timing timing, Action landed) {
  return Run(
      *widget, timing,
      [widget, from = widget->AnchoredPosition(), target](
          float part) { widget->SetAnchoredPosition(Between(from, target, part)); },
      std::move(landed));
}

// ---- Paths

Vec3 Bezier::At(float t) const {
  const float left = 1 - t;
  return left * left * left * start + 3 * left * left * t * startControl +
         3 * left * t * t * endControl + t * t * t * end;
}

namespace {

// Finds the point of a path at a part of its length.
class MeasuredPath {
 public:
  // Equal steps of t do not cover equal distances on a curve. The lengths of 32 straight pieces,
  // added up, let At go by distance instead.
  explicit MeasuredPath(const Bezier& path) : path_(path) {
    for (int i = 1; i <= pieces; ++i) {
      lengths_[i] = lengths_[i - 1] + glm::distance(Point(i - 1), Point(i));
    }
  }

  Vec3 At(float part) const {
    const float length = part * lengths_[pieces];
    // Eases that overshoot follow the curve's own formula beyond its ends. A path without length
    // leaves here too, before it could lead to a division by 0.
    if (part <= 0 || part >= 1 || length <= 0) return path_.At(part);  // beyond its ends, too
    const auto next = std::ranges::upper_bound(lengths_, length);
    const auto before = static_cast<float>(next - lengths_.begin() - 1);
    // Next is the first entry above the length, so the divisor is above 0. A length of 5 between
    // entry 3 at 4 and entry 4 at 6 gives t = (3 + 0.5) / 32.
    return path_.At((before + (length - next[-1]) / (next[0] - next[-1])) / pieces);
  }

 private:
  static constexpr int pieces = 32;
  Vec3 Point(int piece) const { return path_.At(static_cast<float>(piece) / pieces); }

  Bezier path_;
  std::array<float, pieces + 1> lengths_{};  // from the start to the end of each piece
};

}  // namespace

Tween FollowPath(Ref<SceneObject> object, Bezier path, Timing timing, Action landed) {
  return Run(
      *object, timing,
      [object, path = MeasuredPath(path)](float part) { object->SetWorldPosition(path.At(part)); },
      std::move(landed));
}

// ---- Turns and sizes

Tween TurnTo(Ref<SceneObject> object, Vec3 angles, Space space, Timing timing, Action landed) {
  const Vec3 from = space == Space::Local ? object->Angles() : object->WorldAngles();
  const Vec3 turn(ShortestTurn(from.x, angles.x), ShortestTurn(from.y, angles.y),
      ShortestTurn(from.z, angles.z));
  return Run(
      *object, timing,
      [object, from, turn, angles, space](float part) {
        // The sum may miss the angles by rounding or by full turns: from 350, a turn of 20 ends at
        // 370 where 10 was asked for.
        const Vec3 now = part == 1 ? angles : from + turn * part;
        if (space == Space::Local) {
          object->SetAngles(now);
        } else {
          object->SetWorldAngles(now);
        }
      },
      std::move(landed));
}

Tween TurnBy(
    Ref<SceneObject> object, Vec3 axis, float degrees, Space space, Timing timing, Action landed) {
  const Quat from = space == Space::Local ? object->rotation : object->WorldRotation();
  // An axis of zero length can't be normalized, so z takes its place.
  const Vec3 about = axis == Vec3(0) ? Vec3(0, 0, 1) : glm::normalize(axis);
  return Run(
      *object, timing,
      [object, from, about, degrees, space](float part) {
        // Made anew from the angle in each step, so more than a full turn works: 720 degrees go
        // round twice.
        const Quat turn = glm::angleAxis(glm::radians(degrees * part), about);
        if (space == Space::Local) {
          // On the right the turn goes about the object's own axes, on the left, as below, about
          // those of the world.
          object->rotation = from * turn;
        } else {
          object->SetWorldRotation(turn * from);
        }
      },
      std::move(landed));
}

Tween ScaleTo(Ref<SceneObject> object, Vec3 target, Timing timing, Action landed) {
  return Run(
      *object, timing,
      [object, from = object->scale, target](
          float part) { object->scale = Between(from, target, part); },
      std::move(landed));
}

// ---- Colours and numbers

static void Tint(Graphic& graphic, Color from, Color to, ColorPart part, float covered) {
  const Color now = covered == 1 ? to : Mix(from, to, covered);
  Color& color = graphic.color;
  // Parts that are not asked for keep their present value, so one tween can change the colour
  // while another fades the alpha.
  if (part != ColorPart::Alpha) color = {now.r, now.g, now.b, color.a};
  if (part != ColorPart::Rgb) color.a = now.a;
}

Tween TintTo(Ref<SceneObject> object, Color target, ColorPart part, Timing timing, Action landed) {
  struct Tinted {
    Ref<Graphic> graphic;
    Color from;
  };
  std::vector<Tinted> all;
  constexpr bool inactiveToo = true;
  // Graphics are gathered once, each with its own starting colour; those added below the object
  // later are not tinted.
  for (const Ref<Graphic>& graphic : object->FindAllBelow<Graphic>(inactiveToo)) {
    all.push_back({graphic, graphic->color});
  }
  return Run(
      *object, timing,
      [all = std::move(all), target, part](float covered) {
        for (const auto& [graphic, from] : all) {
          // The tween hangs on the object, so a single graphic may go before it ends while the
          // others carry on.
          if (graphic) Tint(*graphic, from, target, part, covered);
        }
      },
      std::move(landed));
}

Tween TintTo(Ref<Graphic> graphic, Color target, ColorPart part, Timing timing, Action landed) {
  return Run(
      *graphic, timing,
      [graphic, from = graphic->color, target, part](
          float covered) { Tint(*graphic, from, target, part, covered); },
      std::move(landed));
}

// The owner only decides how long the tween may live. Values can pass the ends: from 0 to 10, a
// part of 1.1 gives 11.
Tween ChangeValue(
    const Object& owner, float from, float to, Callback<float> step, Timing timing, Action landed) {
  return Run(
      owner, timing,
      [from, to, step = std::move(step)](float part) { step(Between(from, to, part)); },
      std::move(landed));
}
