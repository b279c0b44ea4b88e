/*
 * Shakes the tree of objects at random and checks that each component still gets its steps in
 * order. MakeTrouble picks one change out of fifteen, and the steps this sets off call MakeTrouble
 * again, so changes nest inside one another. A budget in World ends this. The flags in each
 * Troublemaker record which steps it has had, and Expect notes a step out of turn in World, which
 * belongs to the App and is read when the run is over.
 */
#include "TestApp.h"
#include "engine/Hold.h"
#include "engine/Random.h"
#include "engine/Routine.h"
#include "engine/Timer.h"
#include "engine/Tween.h"

namespace {

// Does something to the tree of objects in each of its steps, and notices a step out of turn.
class Troublemaker : public Component {
  COMPONENT(Troublemaker, Component)

 public:
  struct World {
    Random random{0};
    HoldCounter holds;
    Ref<SceneObject> ground;  // all stand on it, and nobody moves it
    int trouble = 0;          // that may still be made
    int created = 0, destroyed = 0;
    std::string wrong;
  };
  static World& world() { return App::State<World>(); }

  static void MakeTrouble() {
    World& world = Troublemaker::world();
    // Ends the nesting: a change calls steps that come back here, and each round uses up one from
    // the budget.
    if (world.trouble <= 0) return;
    --world.trouble;
    std::vector<Ref<SceneObject>> all;
    Collect(*world.ground, all);
    const int count = static_cast<int>(all.size());
    SceneObject& other = *all[world.random.Below(count)];
    // With the ground alone there is nothing to change, and no number could be drawn below count -
    // 1 = 0.
    if (count == 1) SceneObject::Create("first", &other).Add<Troublemaker>();
    if (count == 1) return;
    // Collect puts the ground first, so 1 + Below(count - 1) leaves it out. With count 3 this is
    // index 1 or 2.
    SceneObject& one = *all[1 + world.random.Below(count - 1)];
    Troublemaker* its = one.Find<Troublemaker>();
    switch (world.random.Below(15)) {
      case 0: one.Destroy(); break;
      case 1: one.SetActive(false); break;
      case 2: one.SetActive(true); break;
      case 3:
        // Setting a parent below its own child would throw.
        if (!other.IsBelow(one)) one.SetParent(&other);
        break;
      case 4: one.SetSiblingIndex(world.random.Below(4)); break;
      case 5: one.Add<Troublemaker>(); break;
      case 6:
        if (its) one.Remove(*its);
        break;
      case 7:
        if (its) its->SetEnabled(!its->IsEnabled());
        break;
      case 8: SceneObject::Create("new", &other).Add<Troublemaker>(); break;
      case 9:
        // Limits the copying, so that the tree doesn't grow without end.
        if (all.size() < 100) one.Instantiate(&other);
        break;
      case 10: one.Renew(); break;
      case 11:
        // The Hold goes into the routine, so one that isn't cleaned up shows in the count at the
        // end.
        if (its) its->WaitCO(world.holds.Take());
        break;
      case 12:
        if (its) After(0.1, its->Do([hold = world.holds.Take()] { MakeTrouble(); }));
        break;
      case 13:
        MoveTo(one, {1, 0, 0}, {0.1f}, Action(one, [hold = world.holds.Take()] { MakeTrouble(); }));
        break;
      case 14:
        if (its && other.Find<Troublemaker>()) {
          its->WaitForCO(other.Get<Troublemaker>(), world.holds.Take());
        }
        break;
    }
  }

 private:
  static void Collect(SceneObject& object, std::vector<Ref<SceneObject>>& all) {
    if (!object.Alive()) return;
    all.push_back(object);
    for (int i = 0; i < object.ChildCount(); ++i) Collect(object.Child(i), all);
  }

  void Expect(bool isInTurn, const char* step) {
    // Collected rather than thrown, as the engine catches and logs exceptions from steps, and the
    // test would go on.
    if (!isInTurn) world().wrong += std::string(step) + " ";
  }

  void OnCreate() override {
    Expect(!isCreated && !isDestroyed, "create");
    // The flag is set before MakeTrouble, here and in the steps below, because the trouble may
    // disable or destroy this very component before the call returns.
    isCreated = true;
    ++world().created;
    MakeTrouble();
  }
  void OnEnable() override {
    Expect(isCreated && !isEnabled && !isDestroyed, "enable");
    isEnabled = true;
    MakeTrouble();
  }
  void OnStart() override {
    Expect(isEnabled && !isStarted, "start");
    isStarted = true;
    MakeTrouble();
  }
  void Update() override {
    Expect(isEnabled && isStarted && Owner().IsActive(), "update");
    MakeTrouble();
  }
  void LateUpdate() override { Expect(isEnabled && isStarted, "late update"); }
  void OnDisable() override {
    Expect(isEnabled && !isDestroyed, "disable");
    isEnabled = false;
    MakeTrouble();
  }
  void OnDestroy() override {
    Expect(isCreated && !isEnabled && !isDestroyed, "destroy");
    isDestroyed = true;
    ++world().destroyed;
    MakeTrouble();
  }
  void OnChildrenChanged() override { MakeTrouble(); }

  Routine WaitCO(Hold hold) {
    for (int i = 0; i < 3; ++i) {
      co_await NextFrame();
      // A routine must not be resumed once its component has had OnDestroy.
      Expect(!isDestroyed, "routine");
      MakeTrouble();
    }
  }

  Routine WaitForCO(Ref<Troublemaker> other, Hold hold) {
    try {
      // Runs beside the wait for other, each with its own copy of the Hold. If other is missing
      // now or goes later, the catch makes trouble from there.
      Routine own = WaitCO(hold);
      co_await other->WaitCO(hold);
      co_await own;
    } catch (const MissingReference&) {
      MakeTrouble();
    }
  }

  bool isCreated = false, isEnabled = false, isStarted = false, isDestroyed = false;
};
DESCRIBE(Troublemaker)

}  // namespace

TEST_CASE("whatever the steps of components do to the tree, each component lives in order") {
  for (int seed = 1; seed <= 200; ++seed) {
    // Names the seed of a failing run, with which it can be repeated.
    CAPTURE(seed);
    TestApp app;
    Troublemaker::World& world = Troublemaker::world();
    world.random = Random(seed);
    world.ground = SceneObject::Create("Ground");
    for (int frame = 0; frame < 20; ++frame) {
      // Fresh budget for each frame, so one seed makes at most 20 * 20 = 400 changes.
      world.trouble = 20;
      Troublemaker::MakeTrouble();
      app.Step(0.05);
    }
    // Without a budget the last steps can't create anything new, so created and destroyed must
    // come out equal.
    world.trouble = 0;
    world.ground->Destroy();
    app.Step(0.05);
    REQUIRE(world.wrong == "");
    REQUIRE(world.created == world.destroyed);
    REQUIRE(world.holds.IsFree());
  }
}
