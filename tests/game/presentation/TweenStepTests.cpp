/*
 * Builds sets of steps from pieces of content, runs them on a card and checks when callbacks come,
 * where the card ends and which inputs are locked meanwhile; number animations and the moving of
 * whole stacks are covered too. The tests of sets go through NewSet, which writes the steps as an
 * asset and loads it back, so errors in the content show there, before anything runs.
 */
#include <algorithm>

#include "TestApp.h"
#include "engine/Sprite.h"
#include "game/Game.h"
#include "presentation/FloatAnimator.h"
#include "presentation/TweeningConfigsSet.h"
#include "presentation/TweeningManager.h"

namespace {

// A set of steps as content writes it, without the outer braces.
TweeningConfigsSet& NewSet(TestApp& app, const std::string& steps) {
  // The asset has to be added before it is asked for. Its name, "set", is also what the input
  // locks report as their holder.
  app.Add("assets/set", R"({ "TweeningConfigsSet": {)" + steps + "} }");
  return App::State<Content>().Get<TweeningConfigsSet>("set");
}

bool IsAt(Vec3 place, Vec3 expected) { return glm::distance(place, expected) < 0.01f; }

}  // namespace

TEST_CASE("a set calls back when its first step ends, not its longest") {
  // First means first in the order listed, not first to finish: colour with 0.4 decides although
  // fade takes 0.1. A move without a destination does not count, so the rotation decides with 0.5,
  // and with no other step the callback comes at once.
  const struct {
    const char* steps;
    bool flies;
    double seconds;
  } cases[] = {
      {R"("moveConfig": { "LineMoveConfig": { "time": 0.3 } }, "scaleConfig": { "ScaleConfig": { "time": 0.8 } })",
          true, 0.3},
      {R"("fadeConfig": { "FadeConfig": { "time": 0.2 } }, "scaleConfig": { "ScaleConfig": { "time": 0.6 } })",
          true, 0.2},
      {R"("moveConfig": { "MoveConfig": { "time": 0.2 } }, "rotateAroundConfig": { "RotateToConfig": { "time": 0.5 } })",
          false, 0.5},
      {R"("colorConfig": { "ColorConfig": { "time": 0.4 } }, "fadeConfig": { "FadeConfig": { "time": 0.1 } })",
          true, 0.4},
      {R"("moveConfig": { "MoveConfig": { "time": 0.2 } })", false, 0},
  };
  for (const auto& [steps, flies, seconds] : cases) {
    CAPTURE(steps);
    TestApp app;
    SceneObject& card = SceneObject::Create("Card");
    card.Add<Sprite>();
    double calledAt = -1;
    NewSet(app, steps)
        .Run(card, flies ? std::optional(Vec3(1)) : std::nullopt, {},
            Action(card, [&] { calledAt = app.now; }));
    app.Play(1, 0.05);
    CHECK(calledAt == doctest::Approx(seconds));
  }
}

TEST_CASE("while the bot plays, a set puts the card in place and calls back inside the call") {
  TestApp app;
  // No time is played in this test, so everything checked below has to be done when Run returns.
  // The scale stays at 1 in spite of its target of 2.
  app.instant = true;
  SceneObject& card = SceneObject::Create("Card");
  bool called = false;
  NewSet(app,
      R"("moveConfig": { "SplineMoveConfig": {} }, "scaleConfig": { "ScaleConfig": { "targetScale": [2, 2, 2] } },
      "rotateAroundConfig": { "RotateConfig": { "angle": 360, "axis": [0, 0, -1] } })")
      .Run(card, Vec3(4, 2, -1), Vec3(0, 0, 355), Action(card, [&] { called = true; }));
  CHECK(called);
  CHECK(card.WorldPosition() == Vec3(4, 2, -1));
  CHECK(card.Angles().z == doctest::Approx(355));
  CHECK(card.scale == Vec3(1));
}

TEST_CASE("a step locks its input until its callback has run, or its card has gone") {
  TestApp app;
  const auto lockedBy = [] { return App::State<InputLocks>().TakenBy(BlockInputType::Board); };

  TweeningConfigsSet& flight = NewSet(app,
      R"("moveConfig": { "LineMoveConfig": { "time": 0.3, "blockInputType": ["Board", "Undo"] } })");
  SceneObject& first = SceneObject::Create("First");
  SceneObject& second = SceneObject::Create("Second");
  std::string wasLockedBy;
  // Noted inside the callback, where the first flight still holds its lock beside the second's.
  flight.Run(first, Vec3(1), {}, Action(first, [&] { wasLockedBy = lockedBy(); }));
  app.Play(0.1);
  flight.Run(second, Vec3(1));
  // This makes 0.35 seconds: the first flight ended at 0.3, the second, begun at 0.1, lasts until
  // 0.4.
  app.Play(0.25);
  CHECK(wasLockedBy == "set, set");
  CHECK(lockedBy() == "set");  // the second one's
  // No frame follows, so the lock has to go with the card itself.
  second.Destroy();
  CHECK(lockedBy().empty());
}

TEST_CASE("an arc leads over half the way at the height of its start") {
  const SplineMoveConfig arc;
  const SplineMoveConfigModified modified;
  // Half of the 4 across is 2, while the height stays 0; the modified arc first swings as far the
  // other way, to -2.
  CHECK(arc.CreatePath({0, 0, 0}, {4, 2, 0}).startControl == Vec3(2, 0, 0));
  CHECK(arc.CreatePath({0, 0, 0}, {4, 2, 0}).endControl == Vec3(4, 2, 0));
  CHECK(modified.CreatePath({0, 0, 0}, {4, 2, 0}).startControl == Vec3(-2, 0, 0));
}

TEST_CASE("a turning card makes up for how far it is from its destination") {
  // A quarter turn is stretched or shortened by the distance to the destination: 30 away from 0
  // makes 90 + 30 = 120, 20 away from 180 makes 90 - 20 = 70. These two do not end at their
  // destination, the other three do.
  const struct {
    const char* step;
    float from, to;  // about z
    float turned;    // when the step ends
  } cases[] = {
      {R"("angle": 90, "axis": [0, 0, 1])", 30, 0, 30 + 120},
      {R"("angle": 90, "axis": [0, 0, 1])", 200, 180, 200 + 70},
      {R"("angle": 360, "axis": [0, 0, -1])", 30, 0, 0},  // so it lands there after a whole turn
      {R"("angle": 360, "axis": [0, 0, -1])", 340, 0, 0},
      {R"("angle": 0)", 30, 300, 300},
  };
  for (const auto& [step, from, to, turned] : cases) {
    CAPTURE(step);
    CAPTURE(from);
    TestApp app;
    SceneObject& card = SceneObject::Create("Card");
    card.SetAngles({0, 0, from});
    NewSet(app,
        R"("rotateAroundConfig": { "RotateConfig": { "time": 0.5, )" + std::string(step) + "} }")
        .Run(card, {}, Vec3(0, 0, to));
    app.Play(0.5);
    const float difference = ShortestTurn(card.Angles().z, turned);
    CHECK(std::abs(difference) < 0.01f);
  }
}

TEST_CASE("a card that turned about any axis snaps to its destination") {
  TestApp app;
  SceneObject& card = SceneObject::Create("Card");
  NewSet(app,
      R"("rotateAroundConfig": { "RotateRandomConfig": { "time": 0.3, "minAngle": 100, "maxAngle": 200,
      "minAxis": [0.5, 0, 0], "maxAxis": [1, 1, 0] } })")
      .Run(card, {}, Vec3(0, 180, 0));
  app.Play(0.3);
  // The step's time is over, but the random turn has not led to the destination; the snap needs a
  // little longer. Half a turn about y takes (1, 0, 0) to (-1, 0, 0), and comparing vectors avoids
  // the two signs that a quaternion can have for one rotation.
  CHECK(!IsAt(card.rotation * Vec3(1, 0, 0), {-1, 0, 0}));
  app.Play(0.15);
  CHECK(IsAt(card.rotation * Vec3(1, 0, 0), {-1, 0, 0}));
}

TEST_CASE("content names a step that is missing or stands in the wrong place") {
  const struct {
    const char* steps;
    const char* error;
  } cases[] = {
      {R"("validateMoveConfig": true)", "move config is not assigned"},
      {R"("moveConfig": { "FadeConfig": {} })", "a FadeConfig stands in the wrong place"},
      {R"("moveConfig": { "LineMoveConfig": { "blockInputType": ["Board", "Feet"] } })",
          "'Feet' is no kind of input"},
  };
  for (const auto& [steps, error] : cases) {
    CAPTURE(error);
    TestApp app;
    try {
      NewSet(app, steps);
      // FAIL_CHECK does not throw, so the catch below does not swallow it and the next case still
      // runs.
      FAIL_CHECK("It was accepted");
    } catch (const std::exception& thrown) {
      CHECK(std::string(thrown.what()).find(error) != std::string::npos);
    }
  }
}

TEST_CASE(
    "a number runs from its start to exactly its end, in real time if asked, and says so once") {
  TestApp app;
  SceneObject& owner = SceneObject::Create("Text");
  for (const bool realTime : {false, true}) {
    CAPTURE(realTime);
    std::vector<float> values;
    int finished = 0;
    const Ref<SceneObject> animation = FloatAnimator::CreateNewAnimation(
        Callback<float>(owner, [&](float value) { values.push_back(value); }), 0, 8, 0.5f,
        Action(owner, [&] { ++finished; }), realTime);
    // With scaled time standing still, only the animation in real time may bring values.
    app.timeScale = 0;
    app.Play(0.2);
    CHECK(values.empty() == !realTime);
    app.timeScale = 1;
    app.Play(1);
    CHECK(values.front() == 0);
    CHECK(values.back() == 8);
    CHECK(std::ranges::is_sorted(values));
    CHECK(finished == 1);
    // The animation's object is gone after its end, which empties the reference.
    CHECK(!animation);
  }
}

TEST_CASE("a stack of cards is parted, and put together again from both sides in turn") {
  Game game({.board = "3C, 5C, 7C, 9C", .talon = "KD 6H"});
  TweeningManager& tweening = *Manager::Get<TweeningManager>();
  const std::vector<Ref<BoardCard>> cards = game.manager().boardCards;
  const auto places = [&] {
    std::string found;
    for (const Ref<BoardCard>& card : cards) {
      const Vec3 place = card->Owner().WorldPosition();
      found +=
          std::to_string(std::lround(place.x)) + "/" + std::to_string(std::lround(place.z)) + " ";
    }
    return found;
  };
  const auto stack = [](float x) { return CardStack{.position = {x, 1, 0}, .offset = {0, 0, -1}}; };

  tweening.MoveUnshuffledCardsToCenter(cards, stack(0));
  game.Wait(1);
  CHECK(places() == "0/0 0/-1 0/-2 0/-3 ");
  int ends = 0;
  const Action end(tweening, [&ends] { ++ends; });
  tweening.MoveUnshuffledCardsToSides(cards, stack(-2), stack(2), end);
  game.Wait(2);
  // The first two cards go left, the last two right, and each side counts its depth from 0.
  CHECK(places() == "-2/0 -2/-1 2/0 2/-1 ");
  tweening.MoveShuffledCardsToStack(cards, stack(0), end);
  game.Wait(1);
  // The cards have the same depths as at the sides, so 0 and -1 occur twice each.
  CHECK(places() == "0/0 0/-1 0/0 0/-1 ");
  // Once for each of the two moves that got the callback, not once per card.
  CHECK(ends == 2);
}
