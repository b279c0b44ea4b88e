/*
 * Checks small behaviours that a scene attaches to its objects: timers, rotation, template
 * swapping, pushes, animator speed, behaviour trees and facing the camera. Most tests add a
 * template as JSON, instantiate it, let the app play for some time and look at the object. Time is
 * driven by app.Play, so the delays are exact and need no real waiting. The rotation controller
 * and the trees are built directly and asked or updated by hand.
 */
#include "TestApp.h"
#include "engine/Animator.h"
#include "engine/Camera.h"
#include "engine/RigidBody.h"
#include "engine/Sprite.h"
#include "library/behaviours/BehaviourTree.h"
#include "library/behaviours/Reactors.h"
#include "library/behaviours/RotationEffects.h"
#include "library/behaviours/SceneBehaviours.h"
#include "library/behaviours/Spawning.h"

// The delays run in real time unless "realtime" is false, so a time scale of 0 stops just those
// that opt out. The particles add their 2 seconds to the delay of 1, which makes 3 and outlasts
// the 1.5 that are played. Other is active in its template, so the activating behaviour must first
// switch it off.
TEST_CASE("things come and go by their own clock, also while the game stands still") {
  const struct {
    const char* components;
    float timeScale;
    bool isThere, isOtherThere;  // after a second and a half
  } cases[] = {
      {R"("DestroyAfter": { "delay": 1 })", 0, false, true},
      {R"("DestroyAfter": { "delay": 1, "realtime": false })", 0, true, true},
      {R"("DestroyAfter": { "delay": 1, "realtime": false })", 1, false, true},
      {R"("DestroyAfter": { "delay": 2 })", 1, true, true},
      {R"("Particles": { "duration": 2 },
          "DestroyAfter": { "delay": 1, "afterAttachedParticlesDuration": true })",
          1, true, true},
      {R"("ActivateOtherObjectAfter": { "other": "../Other", "delay": 1 })", 0, true, true},
      {R"("ActivateOtherObjectAfter": { "other": "../Other", "delay": 1, "realtime": false })", 0,
          true, false},
      {R"("ActivateOtherObjectAfter": { "other": "../Other", "delay": 2 })", 1, true, false},
  };
  for (const auto& expected : cases) {
    CAPTURE(expected.components);
    TestApp app;
    app.timeScale = expected.timeScale;
    app.Add("templates/Pair",
        std::string(R"({ "children": [ { "name": "Other" }, { "name": "Thing", )") +
            expected.components + " } ] }");
    SceneObject& pair = App::State<Content>().Get<Template>("Pair").Instantiate();
    app.Play(1.5);
    // The lookup gives an empty result for an object that has been destroyed.
    CHECK(bool(pair.At("Thing")) == expected.isThere);
    CHECK(pair.At("Other")->IsActive() == expected.isOtherThere);
  }
}

TEST_CASE("who waits from his start on waits until he is awake") {
  TestApp app;
  app.Add(
      "templates/Pair", R"({ "children": [ { "name": "Other" }, { "name": "Thing", "active": false,
    "ActivateOtherObjectAfter": { "other": "../Other", "delay": 1, "delayMode": "FromStart" } } ] })");
  SceneObject& pair = App::State<Content>().Get<Template>("Pair").Instantiate();
  // These two seconds exceed the delay of 1, but they don't count, because Thing is still
  // inactive. Counting starts when it is switched on: nothing happens after 0.5 seconds, and Other
  // appears by 1.5.
  app.Play(2);
  pair.At("Thing")->SetActive(true);
  app.Play(0.5);
  CHECK(!pair.At("Other")->IsActive());
  app.Play(1);
  CHECK(pair.At("Other")->IsActive());
}

TEST_CASE("the hand of a clock turns in steps, at most one a frame") {
  TestApp app;
  app.Add("templates/Hand",
      R"({ "ConstantStepRotation": { "stepDuration": 0.09, "stepAngleOffset": 10 } })");
  const SceneObject& hand = App::State<Content>().Get<Template>("Hand").Instantiate();
  // A frame takes 0.033 seconds. Two frames after a step are too short for 0.09, three are enough,
  // and the first step comes at once: four steps of 10 degrees in ten frames.
  app.Play(10 / 30.0, 1 / 30.0);
  CHECK(hand.Angles().z == doctest::Approx(40));  // in the frames 1, 4, 7 and 10
}

TEST_CASE("another template takes the former one's place at once") {
  TestApp app;
  app.Add("templates/Cat", R"({ "name": "Cat" })");
  app.Add("templates/Dog", R"({ "name": "Dog" })");
  app.Add("templates/Place", R"({ "InjectTemplate": { "injected": "Cat" } })");
  InjectTemplate& place = app.Make<InjectTemplate>("Place");
  app.Play(0.1);
  CHECK(place.Owner().At("Cat"));
  place.injected = App::State<Content>().Get<Template>("Dog");
  // No frame is played after the assignment, so asking for the instance must already give the new
  // one and have removed the old.
  CHECK(place.GetInstance()->name == "Dog");
  CHECK(!place.Owner().At("Cat"));
}

TEST_CASE("each push adds to the one before, and all is forgotten in the end") {
  TestApp app;
  app.Add("templates/Ball",
      R"({ "position": [2, 0, 0], "RigidBody": { "gravity": 0, "damping": 0, "mass": 2 },
    "AddForceReactor": { "pushOrigin": "../Foot", "forcePower": 4 } })");
  app.Add("templates/Field",
      R"({ "children": [ { "name": "Foot" }, { "name": "Ball", "template": "Ball" } ] })");
  SceneObject& ball = *App::State<Content>().Get<Template>("Field").Instantiate().At("Ball");
  AddForceReactor& kick = ball.Get<AddForceReactor>();
  // Tells how far the ball goes along x in this time. Without gravity or damping its speed stays
  // the same between pushes, so the way in one second equals the speed.
  const auto wayIn = [&](double seconds) {
    const float before = ball.position.x;
    app.Play(seconds);
    return ball.position.x - before;
  };
  kick.React();
  // The tenth of a second lets the push take effect before anything is measured; its way is not
  // used.
  wayIn(0.1);
  // A force of 4 on a mass of 2 gives a speed of 2, away from the foot at the origin. The second
  // push adds the same again, which makes 4.
  CHECK(wayIn(1) == doctest::Approx(4 / 2).epsilon(0.05));
  kick.React();
  wayIn(0.1);
  CHECK(wayIn(1) == doctest::Approx(2 * 4 / 2).epsilon(0.05));
  kick.Restore();
  // The ball is back at its first place, and the check after this one shows that its speed is gone
  // too.
  CHECK(ball.position.x == 2);
  CHECK(wayIn(1) == doctest::Approx(0));
}

TEST_CASE("a state sets its animator's speed, along a curve in each round anew") {
  TestApp app;
  app.Add("assets/animators/Walk", R"({ "AnimatorController": { "states": {
    "Rest": {},
    "Run": { "loop": true, "seconds": 100, "behaviours": [{ "AnimatorSpeed": { "speed": 3 } }] },
    "Tire": { "loop": true, "seconds": 1, "behaviours": [{ "AnimatorSpeedCurve": {} }] } } } })");
  app.Add("templates/Walker", R"({ "Animator": { "controller": "animators/Walk" } })");
  Animator& animator = app.Make<Animator>("Walker");
  const auto speedAfter = [&](double seconds) {
    app.Play(seconds);
    return animator.speed;
  };
  animator.Trigger("Run");
  CHECK(speedAfter(0.1) == 3);
  animator.Trigger("Rest");
  // Rest sets no speed itself, so leaving Run must have put it back to 1.
  CHECK(speedAfter(0.1) == 1);
  animator.Trigger("Tire");
  CHECK(speedAfter(0.05) > 1.8f);
  CHECK(speedAfter(0.55) < 1.3f);
  // The checks fall at 0.05, 0.6 and 0.8 seconds. The curve keeps the speed above 1, so a round of
  // one second is over sooner by the clock, and at 0.8 the next has begun with a high speed.
  CHECK(speedAfter(0.2) > 1.6f);  // the next round
}

TEST_CASE("ten turns of one priority have room, and who goes makes room for the next") {
  TestApp app;
  RotationEffectsController controller(true);
  std::vector<std::shared_ptr<ConstRotationModifier>> effects;
  const auto add = [&](float angle) {
    effects.push_back(std::make_shared<ConstRotationModifier>());
    effects.back()->constAngle = angle;
    controller.AddModifier(1, effects.back());
  };
  const auto angle = [&] { return ToEuler(controller.CalculateCurrentRotation()).z; };
  for (int i = 1; i <= 11; ++i) add(static_cast<float>(i));
  CHECK(angle() == doctest::Approx(10));  // the last of them counts, and the eleventh is refused
  // Index 9 is the effect with angle 10. The refused eleventh is still in this list but does not
  // move up, so 9 counts again.
  controller.RemoveModifier(1, effects[9]);
  CHECK(angle() == doctest::Approx(9));
  add(12);
  CHECK(angle() == doctest::Approx(12));
  // A disabled effect keeps its place but is passed over, and the one before it counts.
  effects.back()->SetEnabled(false);
  CHECK(angle() == doctest::Approx(9));
}

namespace {

// Does what a letter a update says: S is done, F has failed, R is running.
struct Deed : BehaviourTrees::Node {
  Deed(char name, std::string outcomes, std::string& diary)
      : name(name), outcomes(std::move(outcomes)), diary(diary) {}
  void Update() override {
    using enum BehaviourTrees::Status;
    // Letters are used up from the front until one is left, which then holds for all further
    // updates: "RS" runs once and then succeeds each time. There must be at least one letter.
    const char outcome = outcomes.size() > 1 ? outcomes[0] : outcomes.back();
    if (outcomes.size() > 1) outcomes.erase(0, 1);
    status = outcome == 'S' ? SUCCESS : outcome == 'F' ? FAILURE : RUNNING;
    diary += name;
  }
  char name;
  std::string outcomes;
  std::string& diary;
};

template <class Kind>
std::string Live(const std::vector<std::string>& deeds) {
  // Declared before the tree, the diary is destroyed after it, so the deeds' references to it stay
  // valid.
  std::string diary;
  Kind root;
  char name = 'a';
  for (const std::string& outcomes : deeds) {
    root.Add({std::make_shared<Deed>(name++, outcomes, diary)});
  }
  for (int update = 0; update < 3; ++update) {
    root.Update();
    // The letters stand in the order of the status values, success 0, failure 1 and running 2; a
    // changed order in the enum would give wrong letters here.
    diary += "SFR"[static_cast<int>(root.status)];
    diary += ' ';
  }
  return diary;
}

}  // namespace

TEST_CASE("a tree decides who acts next") {
  using namespace BehaviourTrees;
  const struct {
    // A pointer to the function lets trees of different kinds stand in one table.
    std::string (*live)(const std::vector<std::string>&);
    std::vector<std::string> deeds;  // how each ends, update by update
    std::string diary;               // who has acted, and how the whole ended
  } cases[] = {
      {Live<SequenceNode>, {"S", "F", "S"}, "abF abF abF "},
      {Live<SequenceNode>, {"S", "RS", "S"}, "abR abcS abcS "},
      {Live<SelectorNode>, {"F", "S", "S"}, "abS abS abS "},
      {Live<SelectorNode>, {"F", "F"}, "abF abF abF "},
      {Live<LoopNode>, {"S", "R", "S"}, "aR bR bR "},
      {Live<LoopNode>, {"F", "S"}, "aR bR aR "},
      {Live<ParallelNode>, {"S", "RS"}, "abR abS abS "},
      {Live<ParallelNode>, {"F", "RS"}, "abR abF abF "},
  };
  // A sequence stops at the first deed that doesn't succeed and starts again from a at the next
  // update, so "abR" is followed by "abcS". A loop lets one deed act per update, stays with it
  // while it runs, and moves on after a success or a failure, back to a in the end. A parallel
  // node updates them all and keeps running while one of them does, even if another has failed.
  for (const auto& expected : cases) CHECK(expected.live(expected.deeds) == expected.diary);
}

TEST_CASE("things turn to the camera, or go when it sees them no more") {
  TestApp app;
  app.Add("templates/Camera", R"({ "tag": "MainCamera", "position": [0, 0, -10], "Camera": {} })");
  app.Make<Camera>("Camera");
  // The camera stands at z -10. From the origin it lies towards -z, and from x 5 at the same depth
  // towards -x. With the rotation about y held fixed, the last thing can't make that turn and
  // still looks along +z.
  const struct {
    const char* thing;
    Vec3 looks;  // along its own z axis
  } cases[] = {
      {R"({ "CameraFacing": {} })", {0, 0, -1}},
      {R"({ "CameraFacing": { "reverseFace": true } })", {0, 0, 1}},
      {R"({ "CameraFacing": { "axis": "Forward" } })", {0, 0, -1}},
      {R"({ "position": [5, 0, -10], "RotateTowardsCamera": {} })", {-1, 0, 0}},
      {R"({ "position": [5, 0, -10], "RotateTowardsCamera": { "realtime": false } })", {-1, 0, 0}},
      {R"({ "position": [5, 0, -10], "RotateTowardsCamera": { "fixRotationY": true } })",
          {0, 0, 1}},
  };
  int number = 0;
  for (const auto& expected : cases) {
    CAPTURE(expected.thing);
    // Each thing gets a template name of its own, so no case is given the template of an earlier
    // one.
    const std::string name = "Thing " + std::to_string(number++);
    app.Add("templates/" + name, expected.thing);
    const SceneObject& thing = App::State<Content>().Get<Template>(name).Instantiate();
    app.Play(0.1);
    CHECK(glm::distance(thing.WorldRotation() * Vec3(0, 0, 1), expected.looks) < 0.001f);
  }

  app.Add("templates/Leaf", R"({ "Sprite": { "size": [1, 1] }, "DestroyIfNotRendered": {} })");
  // A Ref is kept instead of a plain reference because it can still be asked after the object is
  // gone.
  const Ref<SceneObject> leaf = App::State<Content>().Get<Template>("Leaf").Instantiate();
  app.Play(0.1);
  CHECK(leaf);
  // At x 100 the leaf is far out of the camera's view, so it is no longer drawn.
  leaf->position.x = 100;
  app.Play(0.1);
  CHECK(!leaf);
}
