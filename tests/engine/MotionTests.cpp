/*
 * Checks values that change with game time: ease formulas and keyed curves, the tweens that move,
 * turn, scale and tint objects, and particles. The tests of tweens start a change, let the TestApp
 * advance by Step or Play, and compare the state and the calls of completions with numbers worked
 * out by hand. Actions and callbacks are tied to an object, their first argument. Where a flight
 * must end exactly on its target, the comparison is a plain == without tolerance.
 */
#include <algorithm>

#include "TestApp.h"
#include "engine/Easing.h"
#include "engine/Hold.h"
#include "engine/Particles.h"
#include "engine/Sprite.h"
#include "engine/Tween.h"
#include "engine/Widget.h"

namespace {

SceneObject& NewObject(const std::string& name = "Thing") { return SceneObject::Create(name); }

bool IsNear(Vec3 a, Vec3 b, float most = 1e-3f) { return glm::distance(a, b) <= most; }

}  // namespace

// ---- Easing

TEST_CASE("each of the 31 curves has its shape") {
  // A row's place is its enum value, so rows and enum must keep the same order. The numbers are
  // the curve from 0 to 1 at three times: InQuad at 0.25 gives 0.25 * 0.25 = 0.0625. Back and
  // elastic curves may leave the range, as OutBack does with 1.0877 at half.
  const struct {
    EaseType type;
    float quarter, half, threeQuarters;
  } cases[] = {
      {EaseType::Lerp, 0.25f, 0.5f, 0.75f},
      {EaseType::InQuad, 0.0625f, 0.25f, 0.5625f},
      {EaseType::OutQuad, 0.4375f, 0.75f, 0.9375f},
      {EaseType::InOutQuad, 0.125f, 0.5f, 0.875f},
      {EaseType::InCubic, 0.015625f, 0.125f, 0.421875f},
      {EaseType::OutCubic, 0.578125f, 0.875f, 0.984375f},
      {EaseType::InOutCubic, 0.0625f, 0.5f, 0.9375f},
      {EaseType::InQuart, 0.00390625f, 0.0625f, 0.3164062f},
      {EaseType::OutQuart, 0.6835938f, 0.9375f, 0.9960938f},
      {EaseType::InOutQuart, 0.03125f, 0.5f, 0.96875f},
      {EaseType::InQuint, 0.0009765625f, 0.03125f, 0.2373047f},
      {EaseType::OutQuint, 0.7626953f, 0.96875f, 0.9990234f},
      {EaseType::InOutQuint, 0.015625f, 0.5f, 0.984375f},
      {EaseType::InSine, 0.07612047f, 0.2928932f, 0.6173166f},
      {EaseType::OutSine, 0.3826834f, 0.7071068f, 0.9238795f},
      {EaseType::InOutSine, 0.1464466f, 0.5f, 0.8535534f},
      {EaseType::InExpo, 0.005524272f, 0.03125f, 0.1767767f},
      {EaseType::OutExpo, 0.8232233f, 0.96875f, 0.9944757f},
      {EaseType::InOutExpo, 0.015625f, 0.5f, 0.984375f},
      {EaseType::InCirc, 0.03175416f, 0.1339746f, 0.3385622f},
      {EaseType::OutCirc, 0.6614378f, 0.8660254f, 0.9682458f},
      {EaseType::InOutCirc, 0.0669873f, 0.5f, 0.9330127f},
      {EaseType::InElastic, -0.005524272f, -0.015625f, 0.08838835f},
      {EaseType::OutElastic, 0.9116117f, 1.015625f, 1.005524f},
      {EaseType::InOutElastic, 0.01196944f, 0.5f, 0.9880306f},
      {EaseType::InBack, -0.06413656f, -0.0876975f, 0.1825903f},
      {EaseType::OutBack, 0.8174097f, 1.0876975f, 1.064137f},
      {EaseType::InOutBack, -0.09968184f, 0.5f, 1.099682f},
      {EaseType::InBounce, 0.02734375f, 0.234375f, 0.5273438f},
      {EaseType::OutBounce, 0.4726562f, 0.765625f, 0.9726562f},
      {EaseType::InOutBounce, 0.1171875f, 0.5f, 0.8828125f},
  };
  int number = 0;
  for (const auto& expected : cases) {
    CAPTURE(number);
    CHECK(static_cast<int>(expected.type) == number++);
    CHECK(Easing::Ease(expected.type, 0, 1, 0.25f) == doctest::Approx(expected.quarter));
    CHECK(Easing::Ease(expected.type, 0, 1, 0.5f) == doctest::Approx(expected.half));
    CHECK(Easing::Ease(expected.type, 0, 1, 0.75f) == doctest::Approx(expected.threeQuarters));

    // Both ends must be hit without rounding, a time past 1 stays at the end, and a way of no
    // length gives its one value.
    CHECK(Easing::Ease(expected.type, 2, 4, 0) == 2);
    CHECK(Easing::Ease(expected.type, 2, 4, 1) == 4);
    CHECK(Easing::Ease(expected.type, 2, 4, 1.5f) == 4);
    CHECK(Easing::Ease(expected.type, 3, 3, 0.3f) == 3);
  }
  CHECK(number == 31);
  // The last argument lets the time run past 1: InQuad gives 2 * 2 = 4 instead of stopping at 1.
  CHECK(Easing::Ease(EaseType::InQuad, 0, 1, 2, false) == 4);
}

TEST_CASE("tweens know their eases by the numbers that dialogue files store") {
  // These numbers are not those of EaseType: 3 gives 0.25 at half, as InQuad does, whose EaseType
  // number is 1. Renumbering would change what stored files mean.
  const struct {
    int number;
    float half;
  } cases[] = {{0, 0.5f}, {1, 0.5f}, {2, 0.75f}, {3, 0.25f}, {5, 0.125f}, {6, 0.875f},
      {24, 0.765625f}, {27, 1.0876975f}, {29, -0.015625f}, {35, 0.5f}};
  for (const auto& [number, half] : cases) {
    CAPTURE(number);
    CHECK(Eased(static_cast<TweenEaseType>(number), 0.5f) == doctest::Approx(half));
  }
}

TEST_CASE("a curve runs through its keys and never beyond two neighbours") {
  Curve curve;
  FromJson("[[0, 0], [0.2, 0.9], [0.5, 1], [0.8, 1], [1, 0, \"linear\"]]", "test", curve);
  for (const Curve::Key& key : curve.Keys()) CHECK(curve.At(key.time) == key.value);
  float former = 0;
  // Up to 0.8 the values may not fall, nor rise over 1 between the two keys that both hold 1, as a
  // smooth curve easily would.
  for (float time = 0; time < 0.8f; time += 0.01f) {
    CAPTURE(time);
    CHECK(curve.At(time) >= former);
    CHECK(curve.At(time) <= 1);
    former = curve.At(time);
  }
  // The last stretch is linear, and 0.9 lies midway between 1 at 0.8 and 0 at 1. Outside the keys
  // the value of the nearest one holds.
  CHECK(curve.At(0.9f) == doctest::Approx(0.5f));
  CHECK(curve.At(-1) == 0);
  CHECK(curve.At(2) == 0);

  Curve again;
  FromJson(ToJson(curve), "test", again);
  CHECK(again.At(0.33f) == curve.At(0.33f));
}

// ---- Tweens

TEST_CASE("a flight ends exactly on its target, whatever turned or stretched thing carries it") {
  TestApp app;
  SceneObject& table = NewObject("Table");
  table.position = {3, 1, 0};
  table.scale = {2, 2, 1};
  SceneObject& card = SceneObject::Create("Card", &table);
  int landed = 0;
  // The target is a place in the world, while card.position counts from the table, which stands at
  // (3, 1, 0) and doubles x and y: (5, 5, -1) is (1, 2, -1) there.
  MoveTo(card, {5, 5, -1}, {.seconds = 0.3f, .ease = TweenEaseType::easeOutBack},
      Action(card, [&] { ++landed; }));
  TurnTo(card, {0, 0, 350}, Space::Local, {.seconds = 0.3f});
  app.Play(0.15);
  CHECK(card.Angles().z == doctest::Approx(355));  // the short way
  CHECK(landed == 0);
  app.Play(0.2);
  CHECK(card.WorldPosition() == Vec3(5, 5, -1));
  CHECK(card.Angles().z == doctest::Approx(350));
  CHECK(landed == 1);
}

TEST_CASE("a completion may start and cancel tweens, also those of its own object") {
  TestApp app;
  SceneObject& card = NewObject();
  std::string log;
  const auto say = [&](const std::string& word) {
    return Action(card, [&, word] { log += word; });
  };
  MoveTo(card, {1, 0, 0}, {.seconds = 0.1f}, Action(card, [&] {
    log += "a";
    // Drops the scaling, due at the same 0.1 seconds, and the delayed flight. It must come before
    // the next MoveTo, or that flight would be dropped with them and b would be missing.
    DropTweens(card);
    MoveTo(card, {2, 0, 0}, {.seconds = 0.1f}, say("b"));
  }));
  ScaleTo(card, Vec3(2), {.seconds = 0.1f}, say("never"));
  Tween delayed = MoveTo(card, {9, 9, 0}, {.seconds = 0.1f, .delay = 0.3f}, say("never"));
  app.Play(1);
  CHECK(log == "ab");
  CHECK(card.position == Vec3(2, 0, 0));
  CHECK(!delayed.IsRunning());
}

TEST_CASE("what a tween holds is free as soon as it is cancelled or its target has gone") {
  TestApp app;
  HoldCounter lock;
  bool called = false;
  const auto fly = [&](SceneObject& object) {
    // The hold lives inside the callable, so the counter shows whether the tween still keeps it.
    // The action is tied to the world's root and not to the target, so the end of the target alone
    // does not end the action's own object.
    return MoveTo(object, {1, 0, 0}, {.seconds = 1},
        Action(WorldRoot(), [&called, hold = lock.Take()] { called = true; }));
  };
  Tween tween = fly(NewObject());
  CHECK(lock.Count() == 1);
  tween.Cancel();
  CHECK(lock.IsFree());

  SceneObject& doomed = NewObject();
  fly(doomed);
  app.Play(0.5);
  doomed.Destroy();
  CHECK(lock.IsFree());

  // Its own step may cancel it, too.
  SceneObject& own = NewObject();
  Tween counting;
  // The callback cancels the tween that is just calling it, and with it goes the hold inside the
  // callback. It refers to counting, which is filled when ChangeValue returns, before the first
  // step.
  counting = ChangeValue(own, 0, 1,
      Callback<float>(own, [&, hold = lock.Take()](float) { counting.Cancel(); }), {.seconds = 1});
  app.Play(0.1);
  CHECK(lock.IsFree());
  app.Play(2);
  CHECK(!called);
}

TEST_CASE("while the bot plays, a flight is over when its call returns") {
  TestApp app;
  app.instant = true;
  SceneObject& card = NewObject();
  std::string log;
  MoveTo(card, {4, 0, 0}, {.seconds = 1, .delay = 2}, Action(card, [&] {
    log += card.position == Vec3(4, 0, 0) ? "there " : "not yet ";
    TurnBy(
        card, {0, 0, 1}, 90, Space::Local, {.seconds = 1}, Action(card, [&] { log += "turned"; }));
  }));
  // Delay and duration are skipped within the call of MoveTo, and the turn begun by its completion
  // is over by then, too. The position is set before the completion runs, hence "there".
  CHECK(log == "there turned");
  CHECK(card.Angles().z == doctest::Approx(90));
  // There and back ends where it began, so the scale is 1 and not 2.
  ScaleTo(card, Vec3(2), {.seconds = 1, .loop = Loop::ThereAndBack});
  CHECK(card.scale == Vec3(1));
}

TEST_CASE("a tween goes there and back, or back and forth without end") {
  TestApp app;
  SceneObject& bulb = NewObject();
  float value = -1;
  int ends = 0;
  const auto write = Callback<float>(bulb, [&](float now) { value = now; });
  ChangeValue(bulb, 0, 8, write,
      {.seconds = 1, .ease = TweenEaseType::easeInQuad, .delay = 0.5f, .loop = Loop::ThereAndBack},
      Action(bulb, [&] { ++ends; }));
  // The seconds add up from row to row. Nothing is written during the delay of 0.5, so -1 remains.
  // At 1.0 the way out is half done: 8 * 0.25 = 2. The way back mirrors the ease: at 2.0 the value
  // is 2 again, where a fresh ease down from 8 would give 6.
  const struct {
    double seconds;
    float value;
  } moments[] = {{0.25, -1}, {0.75, 2}, {0.5, 8}, {0.5, 2}, {0.5, 0}};
  for (const auto& [seconds, expected] : moments) {
    app.Step(seconds);
    CHECK(value == doctest::Approx(expected));
  }
  CHECK(ends == 1);

  ChangeValue(
      bulb, 0, 1, write, {.seconds = 1, .loop = Loop::Endless}, Action(bulb, [&] { ++ends; }));
  // One step covers many passes. After 100 of them, an even number, the value is a quarter of the
  // way out; a second later it is on its way back, a quarter down from 1.
  app.Step(100.25);
  CHECK(value == doctest::Approx(0.25));
  app.Step(1);
  CHECK(value == doctest::Approx(0.75));
  CHECK(ends == 1);
}

TEST_CASE("a flight along a path covers equal lengths in equal times") {
  TestApp app;
  SceneObject& card = NewObject();
  // Its control points crowd the start, so that equal steps of the formula would be far from even.
  FollowPath(card, {{0, 0, 0}, {0.1f, 0, 0}, {0.2f, 0, 0}, {9, 0, 0}}, {.seconds = 1});
  // The path is a straight line of 9 units, so a quarter of the time means 9 / 4 = 2.25.
  app.Step(0.25);
  CHECK(card.position.x == doctest::Approx(2.25).epsilon(0.01));
  app.Step(0.5);
  CHECK(card.position.x == doctest::Approx(6.75).epsilon(0.01));
  app.Step(0.25);
  CHECK(card.position == Vec3(9, 0, 0));
}

TEST_CASE("what follows a movement is told after each of its steps, up to the last") {
  for (const bool botPlays : {false, true}) {
    CAPTURE(botPlays);
    TestApp app;
    app.instant = botPlays;
    SceneObject& frame = NewObject();
    SceneObject& picture = NewObject();
    MoveTo(frame, {0, 4, 0},
        {.seconds = 1, .eachFrame = Action(picture, [&] { picture.position = -frame.position; })});
    app.Step(0.25);
    // Told before the step instead, the picture would lag a frame behind and still stand at 0.
    // When the bot plays, both have arrived already, so this check is left out.
    if (!botPlays) CHECK(picture.position == Vec3(0, -1, 0));
    app.Step(0.8);
    CHECK(picture.position == Vec3(0, -4, 0));
  }
}

TEST_CASE("a turn may lead more than once around, about an axis of its own or of the world") {
  TestApp app;
  SceneObject& wheel = NewObject();
  wheel.SetAngles({0, 90, 0});
  TurnBy(wheel, {0, 0, 1}, 720 + 90, Space::World, {.seconds = 1});
  // Half of 810 degrees is 405, a full turn and 45. The 90 about y have laid the wheel's x along
  // the world's z, the axis of this turn, so x stays while y swings by 45.
  app.Step(0.5);
  CHECK(IsNear(wheel.rotation * Vec3(1, 0, 0), {0, 0, -1}));  // 405 degrees: x still points away
  CHECK(IsNear(wheel.rotation * Vec3(0, 1, 0), {-std::sqrt(0.5f), std::sqrt(0.5f), 0}));
  app.Step(0.5);
  CHECK(IsNear(wheel.rotation * Vec3(0, 1, 0), {-1, 0, 0}));
}

TEST_CASE("a fade reaches all that is drawn below, and leaves the other parts of the colours") {
  TestApp app;
  SceneObject& card = NewObject();
  Sprite& face = card.Add<Sprite>();
  Sprite& icon = SceneObject::Create("Icon", &card).Add<Sprite>();
  icon.color = {1, 0, 0, 0.5f};
  TintTo(card, {0, 0, 0, 0}, ColorPart::Alpha, {.seconds = 1});
  app.Step(0.5);
  // Each sprite fades from its own alpha, 1 to 0.5 and 0.5 to 0.25. The black of the target is
  // ignored, as only the alpha is asked for.
  CHECK(face.color == Color{1, 1, 1, 0.5f});
  CHECK(icon.color == Color{1, 0, 0, 0.25f});
  app.Step(0.5);
  CHECK(icon.color == Color{1, 0, 0, 0});
}

TEST_CASE("dropping an object's tweens drops those of its widget, too") {
  TestApp app;
  Widget& widget = app.Make<Widget>();
  MoveAnchoredTo(widget, {100, 50}, {.seconds = 1});
  app.Step(0.5);
  CHECK(widget.AnchoredPosition() == Vec2(50, 25));
  DropTweens(widget.Owner());
  app.Step(0.5);
  CHECK(widget.AnchoredPosition() == Vec2(50, 25));
}

// ---- Particles

TEST_CASE("equal seeds emit equal particles in equal slots") {
  TestApp app;
  app.Add("templates/Petals", R"({ "name": "Petals", "Particles": {
    "duration": 0.5, "rate": 60, "bursts": [[0, 5], [0.25, 3]], "maximum": 20, "seed": 7,
    "lifetime": [0.1, 0.4], "speed": [1, 5], "spread": 180, "shapeScale": [1, 1, 0] } })");
  Particles& first = app.Make<Particles>("Petals");
  Particles& second = app.Make<Particles>("Petals");
  Particles& other = app.Make<Particles>("Petals");
  other.seed = 8;
  other.Restart();
  for (int frame = 0; frame < 30; ++frame) {
    app.Step(1 / 60.0);
    bool differs = false;
    for (size_t i = 0; i < first.Slots().size(); ++i) {
      CHECK(first.Slots()[i].position == second.Slots()[i].position);
      CHECK(first.Slots()[i].IsAlive() == second.Slots()[i].IsAlive());
      differs |= first.Slots()[i].position != other.Slots()[i].position;
    }
    CHECK(differs);
    // The burst of 5 at time 0, and 1 more from the rate of 60 a second in a sixtieth of a second.
    if (frame == 0) CHECK(std::ranges::count_if(first.Slots(), &Particle::IsAlive) == 6);
  }
  // The 30 frames have used up the duration of 0.5; half a second more outlasts the longest
  // lifetime of 0.4.
  app.Play(0.5);
  CHECK(!first.IsPlaying());
  CHECK(!first.HasLiving());
}

TEST_CASE("what is written to a particle stays, and it keeps its slot until it dies") {
  TestApp app;
  Particles& coins = app.Make<Particles>();
  coins.bursts = {{0, 3}};
  coins.lifetime = {1, 1};
  coins.speed = {0, 0};
  coins.Restart();
  app.Step(0.1);
  coins.Slots()[1].position = {5, 5, 0};
  app.Step(0.5);
  CHECK(coins.Slots()[1].position == Vec3(5, 5, 0));
  coins.Slots()[0].lifetime = 0;
  // A restart empties the slots at once. The burst at time 0 comes with a later step, so nothing
  // lives in between.
  coins.Restart();
  CHECK(!coins.HasLiving());
}
