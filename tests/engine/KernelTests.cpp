/*
 * Drives the engine core through small test games: routines, timers, tweens, holds, the steps in a
 * component's life, content, scenes, the inbox and the app loop. A test typically builds a TestApp
 * or an AppLoop, makes objects in it, moves time on with Step, Play or Advance, and compares
 * strings or counters with what must have happened by then. Probe and Reaction keep their results
 * and callbacks in themselves, while Diary and Neighbour write to one string that belongs to the
 * App. That string grows until Diary::Take empties it, so a test that wants a later stretch alone
 * has to take the earlier one first.
 */
#include <thread>

#include "TestApp.h"
#include "engine/Hold.h"
#include "engine/Inbox.h"
#include "engine/Routine.h"
#include "engine/Scenes.h"
#include "engine/Timer.h"
#include "engine/Tween.h"

using Errors = std::vector<std::string>;

namespace {

// The component that most tests work with. Its routines append to log at the points they reach, so
// the order of events can be compared as one string; hits, updates and n count calls, frames and
// rounds.
class Probe : public Component {
  COMPONENT(Probe, Component)

 public:
  void Hit() { ++hits; }
  void Say(const std::string& word) { log += word; }
  void Fail() { throw std::runtime_error("failed"); }

  void Update() override { ++updates; }

  // The first ++n happens during the call itself, later ones once a frame. The loop has no end, so
  // the routine lasts until it is stopped or its component goes.
  Routine Count() {
    for (;;) {
      ++n;
      co_await NextFrame();
    }
  }
  Routine Steps() {
    log += "1";
    co_await Seconds(0.5);
    log += "2";
    // Waiting for another routine resumes this one when Dots has ended, so the three dots stand
    // before the "3".
    co_await Dots(3);
    log += "3";
    co_await Until([this] { return hits > 0; });
    log += "4";
  }
  Routine Tick() {  // for ever
    // ++n is the step of the loop, so it counts waits that have ended, not waits begun.
    for (;; ++n) co_await Seconds(1);
  }
  Routine Dots(int count) {
    for (int i = 0; i < count; ++i) {
      co_await NextFrame();
      log += ".";
    }
  }
  Routine FailLate() {
    co_await NextFrame();
    throw std::runtime_error("late");
  }
  Routine FailNow() {
    throw std::runtime_error("now");
    // Not reached, but needed: without a co_ keyword in the body this would be a plain function,
    // and the exception would go straight to the caller instead of into a Routine.
    co_return;
  }
  Routine Catch(bool late) {
    try {
      if (late) {
        co_await FailLate();
      } else {
        co_await FailNow();
      }
    } catch (const std::exception& error) {
      log += error.what();
    }
  }
  Routine WaitFor(Ref<Probe> other) {
    try {
      // Throws MissingReference if other is already gone, and also when it goes during the wait,
      // since its Dots can then no longer finish.
      co_await other->Dots(100);
    } catch (const MissingReference&) {
      log += "gone";
    }
  }
  Routine Both(int own, Ref<Probe> other, int others) {
    // Both routines begin here, before either is waited for, so they run side by side. This line
    // stands outside the try, so other has to exist when Both is called.
    Routine one = Dots(own), two = other->Dots(others);
    try {
      co_await one;
      co_await two;
      log += "both ";
    } catch (const MissingReference&) {
      log += "gone ";
    }
  }
  Routine WaitForHit(Ref<Probe> other) {
    // The reference is captured by value, as the condition is asked again in later frames. An
    // empty or lost reference makes the condition itself throw.
    co_await Until([other] { return other->hits > 0; });
  }
  // The Hold is a parameter by value and so lives in the routine's own state: when the routine is
  // stopped and that state goes, the Hold is given back.
  Routine Keep(Hold hold) {
    while (hold) co_await NextFrame();
  }
  Routine Vanish(Hold hold) {
    // Destroying the owner doesn't cut the running code short. It goes on to the next co_await, so
    // "late " is still written and "never" is not.
    Owner().Destroy();
    log += "late ";
    co_await NextFrame();
    log += "never";
  }
  Routine EndOfFrames() {
    log += "u";
    co_await EndOfFrame();
    log += "e";
  }

  int n = 0, hits = 0, updates = 0;
  std::string log;
  Ref<Probe> other;
  std::vector<Ref<Probe>> others;
  std::map<std::string, Ref<SceneObject>> named;
  std::vector<Binding> calls;
};
// The names listed here are the ones content can use, as in "n": 1 or "Probe.Say(hello)". hits,
// updates and log are left out, so templates can't set them.
DESCRIBE(Probe, n, other, others, named, calls, Hit, Say, Fail)

class Diary : public Component {
  COMPONENT(Diary, Component)

 public:
  void OnAttach() override { Write("attach"); }
  void OnCreate() override { Write("create"); }
  void OnEnable() override { Write("enable"); }
  void OnStart() override { Write("start"); }
  void Update() override { Write("update"); }
  void LateUpdate() override { Write("late"); }
  void OnDisable() override { Write("disable"); }
  void OnDestroy() override { Write("destroy"); }
  void OnPause(bool paused) override { Write(paused ? "pause" : "resume"); }

  // Hands over what was written since the last Take and leaves the string empty.
  static std::string Take() { return std::exchange(App::State<std::string>(), {}); }

 private:
  void Write(const std::string& what) {
    App::State<std::string>() += Owner().name + "." + what + " ";
  }
};
DESCRIBE(Diary)

// Does what a test wants while its object changes.
class Reaction : public Component {
  COMPONENT(Reaction, Component)

 public:
  // Called from within the engine's own steps, so what a test puts here changes the tree while the
  // engine is walking through it. Those not set are skipped.
  std::function<void()> whenDisabled, whenDestroyed, whenUpdated, whenQuit;

 private:
  static void Call(const std::function<void()>& reaction) {
    // Calling an empty std::function would throw std::bad_function_call.
    if (reaction) reaction();
  }
  void OnDisable() override { Call(whenDisabled); }
  void OnDestroy() override { Call(whenDestroyed); }
  void Update() override { Call(whenUpdated); }
  void OnQuit() override { Call(whenQuit); }
};
DESCRIBE(Reaction)

class Neighbour : public Asset {
  COMPONENT(Neighbour, Asset)

 public:
  // Writes to the same string of the App as Diary does, so the order of loading can be read from
  // it.
  void OnLoad() override { App::State<std::string>() += name + " "; }

  Ref<Neighbour> left, right;
};
DESCRIBE(Neighbour, left, right)

}  // namespace

TEST_CASE("a reference of the last App is missing in the next one") {
  Ref<Probe> former;
  Action call;
  {
    TestApp first;
    // former and call are declared outside this block, so they outlive the App that their Probe
    // belongs to.
    former = first.Make<Probe>();
    call = Action(*former, &Probe::Hit);
    CHECK(former);
  }
  TestApp second;
  // This Probe may lie at the very address of the former one. Neither the old reference nor the
  // old call may take it for theirs.
  Probe& probe = second.Make<Probe>();
  CHECK(!former);
  CHECK(!call);
  // A call whose owner is gone does nothing, rather than throw.
  call();
  CHECK(probe.hits == 0);
}

TEST_CASE("stored calls are equal when owner and method are, or one lambda captures this alone") {
  TestApp app;
  Probe& a = app.Make<Probe>();
  Probe& b = app.Make<Probe>();
  const auto hit = [](Probe& probe) { return Action(probe, [&probe] { probe.Hit(); }); };
  const auto say = [](Probe& probe, std::string word) {
    return Action(probe, [&probe, word] { probe.Say(word); });
  };
  CHECK(hit(a) == hit(a));
  CHECK(!(hit(a) == hit(b)));
  // The captured word keeps these from being equal, even with the same owner and the same text.
  CHECK(!(say(a, "x") == say(a, "x")));
  CHECK(Action(a, &Probe::Hit) == Action(a, &Probe::Hit));
  CHECK(!(Action(a, &Probe::Hit) == Action(a, &Probe::Fail)));
  CHECK(!(Action(a, &Probe::Hit) == Action(b, &Probe::Hit)));
}

TEST_CASE("a failing update, routine, timer and callback are logged, and all others go on") {
  TestApp app;
  Probe& probe = app.Make<Probe>();
  probe.FailNow();
  probe.FailLate();
  After(0, probe.Do(&Probe::Fail));
  After(0, probe.Do(&Probe::Hit));
  // Called directly, outside a frame, and still the exception is logged instead of reaching the
  // test.
  Action(probe, &Probe::Fail)();
  app.Step(0.1);
  CHECK(probe.hits == 1);
  CHECK(probe.updates == 1);
  // "now" and the first "failed" are logged before the Step, by FailNow and the direct call.
  // Within the Step the waiting routine fails first, then the timer; the Hit timer and the Update
  // still run.
  CHECK(app.logger->TakeErrors() == Errors{"In Probe:Probe: now", "In Probe:Probe: failed",
                                        "In Probe:Probe: late", "In Probe:Probe: failed"});
}

TEST_CASE("a routine reads from top to bottom") {
  TestApp app;
  Probe& probe = app.Make<Probe>();
  probe.Steps();
  CHECK(probe.log == "1");
  // Four steps make 0.4 s, short of the 0.5 s that Steps waits for.
  app.Play(0.4, 0.1);
  CHECK(probe.log == "1");
  // Ten more steps are enough for the rest of the wait and for three frames of dots. Then the
  // routine stands at Until, as hits is still 0.
  app.Play(1, 0.1);
  CHECK(probe.log == "12...3");
  probe.Hit();
  app.Step(0.1);
  CHECK(probe.log == "12...34");
}

TEST_CASE("an exception reaches the routine that waits") {
  TestApp app;
  Probe& probe = app.Make<Probe>();
  // Catches "now" during this very call, while the routine of the next line gets "late" one frame
  // on.
  probe.Catch(false);
  probe.Catch(true);
  app.Play(0.2, 0.1);
  CHECK(probe.log == "nowlate");
}

TEST_CASE("a routine ends with its component, and who waits for it hears of it") {
  TestApp app;
  Probe& waiting = app.Make<Probe>();
  Probe& gone = app.Make<Probe>();
  waiting.WaitFor(gone);
  app.Step(0.1);
  // waiting is in the middle of gone's hundred dots here, so it must be woken by the end of that
  // routine, not by its result.
  gone.Owner().Destroy();
  app.Step(0.1);
  CHECK(waiting.log == "gone");
}

TEST_CASE("what a routine or a tween holds is given back when it is stopped") {
  TestApp app;
  Probe& probe = app.Make<Probe>();
  HoldCounter lock;

  // Places one Hold in a routine and one in the callback of a tween, so both kinds of owner are
  // tested together: the count must be 2 before anything is stopped.
  const auto take = [&] {
    probe.Keep(lock.Take());
    MoveTo(probe.Owner(), {1, 0, 0}, {1}, probe.Do([hold = lock.Take()] {}));
    REQUIRE(lock.Count() == 2);
  };

  take();
  probe.StopRoutines();
  DropTweens(probe.Owner());
  CHECK(lock.IsFree());

  take();
  // Destroying the object must free both at once, without waiting for a Step.
  probe.Owner().Destroy();
  CHECK(lock.IsFree());

  Probe& other = app.Make<Probe>();
  // The Routine itself is a temporary here. Life gives a handle that remains after it, with which
  // the routine can be watched and stopped from outside.
  const auto life = other.Keep(lock.Take()).Life();
  CHECK(life->IsRunning());
  life->Stop();
  CHECK(lock.IsFree());
  CHECK(!life->IsRunning());

  other.Vanish(lock.Take());
  // The object is already destroyed, but its memory stays until the frame ends, so log can still
  // be read.
  CHECK(other.log == "late ");
  app.Step(0.1);
  CHECK(lock.IsFree());
}

TEST_CASE("two routines run at once, and one waits for both") {
  TestApp app;
  Probe& probe = app.Make<Probe>();
  // One dot from the first routine and three from the second make four, and "both " comes after
  // the longer one.
  probe.Both(1, probe, 3);
  app.Play(0.4, 0.1);
  // Now the second routine has ended long before it is waited for; waiting for a finished routine
  // must go straight on.
  probe.Both(3, probe, 1);
  app.Play(0.4, 0.1);
  CHECK(probe.log == "....both ....both ");

  Probe& gone = app.Make<Probe>();
  probe.log = "";
  // The three dots would go into gone's log, so probe.log shows its own two, and then "gone " when
  // the wait for the second routine throws.
  probe.Both(2, gone, 3);
  app.Step(0.1);
  gone.Owner().Destroy();
  app.Play(0.2, 0.1);
  CHECK(probe.log == "..gone ");
}

TEST_CASE("the next frame is another one, wherever the routine began") {
  TestApp app;
  Reaction& reaction = app.Make<Reaction>();
  Probe& probe = app.Make<Probe>();
  // Dots starts in the middle of a frame, during Update. Its first wait must not end in that same
  // frame, so the log is empty after one Step and has one dot after two.
  reaction.whenUpdated = [&] { probe.Dots(1); };
  app.Step(0.1);
  CHECK(probe.log == "");
  app.Step(0.1);
  CHECK(probe.log == ".");
}

TEST_CASE("a condition that fails ends the wait, once") {
  TestApp app;
  Probe& probe = app.Make<Probe>();
  // The empty reference makes the condition throw. That ends the routine, so three frames leave
  // one error and not three.
  probe.WaitForHit({});
  app.Play(0.3, 0.1);
  CHECK(app.logger->TakeErrors().size() == 1);
}

TEST_CASE("timers repeat, catch up with a long frame and are cancelled, also by themselves") {
  TestApp app;
  Probe& probe = app.Make<Probe>();
  HoldCounter lock;
  // An interval of 0 means once a frame and not endlessly within one: three frames, three hits.
  Timer eachFrame = Every(0, probe.Do(&Probe::Hit));
  app.Play(0.3, 0.1);
  CHECK(probe.hits == 3);
  eachFrame.Cancel();

  // Declared before it is assigned, as the callback captures it by reference in order to cancel
  // it.
  Timer timer;
  timer = Every(0.25, probe.Do([&, held = lock.Take()] {
    if (++probe.n == 3) timer.Cancel();
  }));
  // One frame of 0.6 s covers two due times, 0.25 and 0.5, so the callback runs twice.
  app.Step(0.6);
  CHECK(probe.n == 2);
  // Time is now 1.2 s, with 0.75 and 1.0 due. The third call, for 0.75, cancels the timer from
  // within, so the one for 1.0 doesn't come and n stays 3.
  app.Step(0.6);
  CHECK(probe.n == 3);
  CHECK(probe.hits == 3);
  // Cancelling gives back what the callback held, even though it was that callback which
  // cancelled.
  CHECK(lock.IsFree());

  After(1, probe.Do([held = lock.Take()] {}));
  probe.Owner().Destroy();
  CHECK(lock.IsFree());
}

TEST_CASE("waits for the end of the frame and for real time") {
  TestApp app;
  Probe& probe = app.Make<Probe>();
  // Game time stands still from here on, so After(0.25) with its Fail doesn't fall due, while
  // AfterReal does.
  app.timeScale = 0;
  probe.EndOfFrames();
  AfterReal(0.25, probe.Do(&Probe::Hit));
  After(0.25, probe.Do(&Probe::Fail));
  app.draw = [&] { probe.log += "d"; };
  app.Step(0.1);
  // "u" comes at the call, "d" from drawing and "e" after it: the end of a frame lies behind its
  // drawing.
  CHECK(probe.log == "ude");
  app.Play(1, 0.1);
  CHECK(probe.hits == 1);
  CHECK(app.now == 0);
}

TEST_CASE("creation steps run when all objects exist, and an inactive object waits for its turn") {
  TestApp app;
  app.Add("templates/Pair", R"({ "name": "a", "Diary": {}, "children": [
    { "name": "b", "Diary": {} }, { "name": "c", "active": false, "Diary": {} } ] })");
  SceneObject& object = app.Make<Diary>("Pair").Owner();
  // Attaching goes through the whole tree first, the inactive c included. Then create and enable
  // come in pairs, object by object, without c.
  CHECK(Diary::Take() == "a.attach b.attach c.attach a.create a.enable b.create b.enable ");
  app.Step(0.1);
  // The steps run in rounds: both starts, then both updates, then both late updates.
  CHECK(Diary::Take() == "a.start b.start a.update b.update a.late b.late ");
  object.At("c")->SetActive(true);
  // c catches up on create and enable within SetActive itself, not in the next Step.
  CHECK(Diary::Take() == "c.create c.enable ");
  object.At("b")->SetActive(false);
  app.Pause(true);
  app.Pause(false);
  // b is inactive by now and hears nothing of the pause.
  CHECK(Diary::Take() == "b.disable a.pause c.pause a.resume c.resume ");
  object.Destroy();
  // Parents go before their children. b has no second disable, as it was switched off earlier.
  CHECK(Diary::Take() == "a.disable a.destroy b.destroy c.disable c.destroy ");
}

TEST_CASE("a destroyed object is missing at once, and counted until the frame ends") {
  TestApp app;
  SceneObject& parent = SceneObject::Create("parent");
  SceneObject& child = SceneObject::Create("child", &parent);
  const Ref<Probe> probe = child.Add<Probe>();
  child.Destroy();
  // A second Destroy in the same frame has no effect.
  child.Destroy();
  CHECK(!probe);
  // References are empty at once, but the child leaves its parent's list when the frame ends.
  CHECK(parent.ChildCount() == 1);
  CHECK_THROWS_WITH_AS(
      probe->Hit(), "The (anonymous namespace)::Probe referred to is missing", MissingReference);
  app.Step(0.1);
  CHECK(parent.ChildCount() == 0);

  // Grandchild and parent are destroyed in one frame, the inner one first. There is nothing to
  // check but that the Step gets through it.
  SceneObject::Create("grandchild", &SceneObject::Create("child", &parent)).Destroy();
  parent.Destroy();
  app.Step(0.1);
}

TEST_CASE("last steps may destroy, move and switch on whatever they like") {
  TestApp app;
  app.Add("templates/Family", R"({ "name": "a", "Diary": {}, "Reaction": {}, "children": [
    { "name": "b", "Diary": {}, "Reaction": {} }, { "name": "c", "Diary": {} } ] })");
  const auto begin = [&]() -> SceneObject& {
    SceneObject& a = app.Make<Diary>("Family").Owner();
    Diary::Take();
    return a;
  };
  // What must be written however often the reactions below call Destroy or SetActive: one disable
  // and one destroy for each object.
  const std::string once = "a.disable a.destroy b.disable b.destroy c.disable c.destroy ";

  SceneObject& circle = begin();
  circle.Get<Reaction>().whenDestroyed = [&] { circle.Destroy(); };
  // Runs while circle is already being destroyed, and asks for everything again: the root, itself,
  // off and on.
  circle.At("b")->Get<Reaction>().whenDestroyed = [&] {
    circle.Destroy();
    circle.At("b")->Destroy();
    circle.SetActive(false);
    circle.SetActive(true);
  };
  circle.Destroy();
  CHECK(Diary::Take() == once);

  SceneObject& left = begin();
  const Ref<SceneObject> saved = left.At("b");
  // Moves b out of the tree after a's last step and before b's own turn. So b is spared, gets
  // attached anew and stays active, while c still goes.
  left.Get<Reaction>().whenDestroyed = [&] { saved->SetParent(nullptr); };
  left.Destroy();
  CHECK(Diary::Take() == "a.disable a.destroy b.attach c.disable c.destroy ");
  CHECK(saved->IsActive());

  SceneObject& stubborn = begin();
  // Switches the object on again from inside its own SetActive(false). The children must not be
  // left switched off, and the expected text shows that b and c notice nothing at all.
  stubborn.Get<Reaction>().whenDisabled = [&] { stubborn.SetActive(true); };
  stubborn.SetActive(false);
  CHECK(stubborn.Get<Diary>().IsRunning());
  CHECK(stubborn.At("c")->Get<Diary>().IsRunning());
  CHECK(Diary::Take() == "a.disable a.enable ");
  app.Step(0.1);
}

TEST_CASE("a renewed object is missing for whoever held it, and whole inside") {
  TestApp app;
  app.Add("templates/Card", R"({ "name": "Card",
    "Probe": { "other": "Inner", "others": ["Inner"], "named": { "inner": "Inner" } },
    "children": [ { "name": "Inner", "Probe": {} } ] })");
  Probe& card = app.Make<Probe>("Card");
  const Ref<Probe> former = card;
  // Makes references from outside empty, yet the C++ reference card can still be used: the
  // component stays where it is.
  card.Owner().Renew();
  CHECK(!former);
  // References between parts of the renewed object have to lead to the Inner that is in the tree
  // now, be they a single field, a list or a map.
  CHECK(&card.other->Owner() == card.Owner().At("Inner"));
  CHECK(card.others[0] == card.other);
  CHECK(card.named["inner"].Get() == card.Owner().At("Inner"));
  app.Step(0.1);
  CHECK(card.updates == 1);

  // Leaves a removed component and a destroyed child pending in this frame, so Renew meets both
  // before they are cleared away.
  card.Owner().Remove(card.Owner().Add<Diary>());
  SceneObject::Create("short", &card.Owner()).Destroy();
  card.Owner().Renew();
  app.Step(0.1);
  // updates goes on from 1 to 2, so it isn't set back by Renew, and the component is updated once
  // a frame, not twice.
  CHECK(card.updates == 2);
  CHECK(card.Owner().ChildCount() == 1);
}

TEST_CASE("an object keeps its place in the world, or under its parent") {
  TestApp app;
  SceneObject& parent = SceneObject::Create("parent");
  parent.position = {1, 2, 3};
  parent.scale = Vec3(2);
  parent.SetAngles({0, 0, 90});
  SceneObject& child = SceneObject::Create("child");
  child.position = {5, 0, 0};

  child.SetParent(&parent, SceneObject::Placement::KeepWorld);
  const Vec3 kept = child.WorldPosition();
  CHECK(glm::distance(kept, Vec3(5, 0, 0)) < 1e-5f);
  // World (5, 0, 0) less the parent's (1, 2, 3) is (4, -2, -3); turned back by 90 degrees about z
  // it is (-2, -4, -3), and halved for the scale of 2 it is (-1, -2, -1.5).
  CHECK(glm::distance(child.position, Vec3(-1, -2, -1.5f)) < 1e-5f);
  CHECK(child.WorldScale().x == doctest::Approx(1));

  // Without KeepWorld the local position stays as it is, so the same numbers now count as the
  // place in the world.
  child.SetParent(nullptr);
  CHECK(glm::distance(child.WorldPosition(), Vec3(-1, -2, -1.5f)) < 1e-5f);
  child.SetParent(&parent);
  // child is under parent again, so this would close a circle.
  CHECK_THROWS_AS(parent.SetParent(&child), std::logic_error);
}

TEST_CASE("angles come back as they went in") {
  // One rotation can be written as several triples: (0, 180, 0) is the same as (180, 0, 180), and
  // 350 the same as -10. The triple that went in must come out.
  for (const Vec3 angles :
      {Vec3{0, 0, 0}, {10, 20, 30}, {0, 180, 0}, {350, 90, 270}, {90, 45, 0}}) {
    CAPTURE(angles.x);
    CAPTURE(angles.y);
    CAPTURE(angles.z);
    CHECK(glm::distance(ToEuler(FromEuler(angles)), angles) < 0.01f);
  }
}

TEST_CASE("content errors name file, object and field") {
  // Each text becomes templates/X in a fresh App. The error is the whole list expected from Check,
  // so a case fails as well if a second message follows the first.
  const struct {
    const char* text;
    const char* error;
  } cases[] = {
      {R"({ "name": "Card", "Probe": { "m": 3 } })",
          "templates/X/Card:Probe: has no field 'm' (Probe)"},
      {R"({ "name": "Card", "Prob": {} })",
          "templates/X/Card: an object has no 'Prob', and there is no such component type"},
      {R"({ "name": "Card", "Probe": { "n": "x" } })",
          "templates/X/Card:Probe.n: needs a whole number, not \"x\""},
      {R"({ "name": "Card", "Probe": { "other": "Body" } })",
          "templates/X/Card:Probe.other: there is no Probe at 'Body'"},
      {R"({ "name": "Card", "Probe": {} })", "templates/X/Card:Probe: 'other' isn't set"},
      {R"({ "name": "Card", "Probe": { "calls": ["Probe.Nix"] } })",
          "templates/X/Card:Probe.calls[0]: Probe has no operation 'Nix'"},
      {R"({ "name": "Card", "Diary": {}, "Probe": {}, "Diary": {} })",
          "templates/X: \"Diary\" is there twice"},
      {R"({ "name": "Card", "template": "X" })", "templates/X: contains itself"},
      {R"({ "name": 5 })",
          "templates/X: [json.exception.type_error.302] type must be string, but is number"},
      {R"({ "name": "Card", "template": "Y" })",
          "templates/X: There is no templates/Y in the content"},
      {R"({ "name": "Card", "template": "Z", "children": [ { "name": "a/c" } ] })",
          "templates/X: templates/Z has no 'a/c'"},
  };
  for (const auto& [text, error] : cases) {
    TestApp app;
    app.Add("templates/X", text);
    // Gives the last case a template that exists but has no object at the path 'a/c'.
    app.Add("templates/Z", R"({ "name": "Z", "children": [ { "name": "a" } ] })");
    CHECK(App::State<Content>().Check() == Errors{error});
  }
}

TEST_CASE("assets refer to each other, and each is there once") {
  TestApp app;
  app.Add("assets/pond", R"({ "Neighbour": { "right": "tree" } })");
  app.Add("assets/tree", R"({ "Neighbour": { "left": "pond", "right": "gate" } })");
  Content& content = App::State<Content>();
  // The message names the chain of references, from pond over tree to the missing gate. pond must
  // not remain half loaded, as the same Get has to succeed below.
  CHECK_THROWS_WITH(content.Get<Neighbour>("pond"),
      "assets/pond.Neighbour.right: assets/tree.Neighbour.right: There is no assets/gate in the "
      "content");

  app.Add("assets/gate", R"({ "Neighbour": { "left": "tree" } })");
  Neighbour& pond = content.Get<Neighbour>("pond");
  CHECK(pond.right->left.Get() == &pond);
  CHECK(pond.right->right->left == pond.right);
  // OnLoad runs from the far end of the chain back to pond. The failed attempt has left nothing in
  // this string.
  CHECK(App::State<std::string>() == "gate tree pond ");
}

TEST_CASE("what stands beside a template changes that copy") {
  TestApp app;
  app.Add("templates/Button", R"({ "name": "Button", "Probe": { "n": 1 },
    "children": [ { "name": "Glow", "Probe": { "n": 2 } }, { "name": "Icon" } ] })");
  // The delimiter x is needed because the text contains )" after hello, which would end a plain
  // raw string.
  app.Add("templates/Popup", R"x({ "name": "Popup", "children": [
    { "name": "Ok", "template": "Button", "Probe": { "calls": ["Glow:Probe.Say(hello)"] },
      "children": [ { "name": "Glow", "Probe": { "n": 5 } }, { "name": "Icon", "Diary": {} } ] },
    { "name": "No", "template": "Button", "Probe": null } ] })x");
  // A name may be a path into the template, so 6 here wins over the 5 from Popup and the 2 from
  // Button. Children without a name are added: two from Button and two new ones make 4.
  app.Add("templates/Question", R"({ "template": "Popup", "children": [
    { "name": "Ok/Glow", "Probe": { "n": 6 } }, { "name": "No", "children": [ {}, {} ] } ] })");
  SceneObject& popup = App::State<Content>().Get<Template>("Popup").Instantiate();
  Probe& ok = popup.At("Ok")->Get<Probe>();
  Probe& glow = popup.At("Ok/Glow")->Get<Probe>();
  // Popup sets calls alone on this Probe, so n keeps the value from Button.
  CHECK(ok.n == 1);
  CHECK(glow.n == 5);
  CHECK(popup.At("Ok/Icon")->Find<Diary>());
  // null takes the component away from this copy.
  CHECK(!popup.At("No")->Find<Probe>());
  // "Glow:Probe" is looked up from the object that has the call, so the word arrives at the Glow
  // under Ok.
  ok.calls[0]();
  CHECK(glow.log == "hello");

  SceneObject& question = App::State<Content>().Get<Template>("Question").Instantiate();
  CHECK(question.At("Ok/Glow")->Get<Probe>().n == 6);
  CHECK(question.At("No")->ChildCount() == 4);
}

TEST_CASE("scenes stand side by side, and another one becomes active when the active one goes") {
  TestApp app;
  app.Add("scenes/Hub", R"({ "children": [ { "name": "Gate", "Probe": {} } ] })");
  app.Add("scenes/Level", R"({ "children": [ { "name": "Board" } ] })");
  Probe& probe = app.Make<Probe>();
  // The listener has to outlive the unloading of both scenes, or the last change would go
  // unnoticed.
  probe.Owner().KeepAcrossScenes();
  Scenes& scenes = App::State<Scenes>();
  scenes.OnActiveChanged(Callback<const std::string&, const std::string&>(probe,
      [&](const std::string& from, const std::string& to) { probe.log += from + ">" + to + " "; }));

  scenes.Load("Hub");
  // With false the scene is loaded but waits for Activate: it is ready, yet not loaded, and its
  // progress stays below 1.
  const auto level = scenes.LoadInBackground("Level", false);
  app.Play(0.1);
  CHECK(level->IsReady());
  CHECK(!scenes.IsLoaded("Level"));
  CHECK(level->Progress() < 1);
  level->Activate();
  app.Step(0.1);
  CHECK(level->Progress() == 1);
  CHECK(FindObject("Board"));

  scenes.SetActive("Level");
  scenes.Unload("Hub");
  CHECK(!FindObject("Gate"));
  scenes.Unload("Level");
  // Unloading Hub adds nothing, since Level was active by then. An empty name on either side
  // stands for no active scene.
  CHECK(probe.log == ">Hub Hub>Level Level> ");
  CHECK(probe.Owner().Alive());

  const auto missing = scenes.LoadInBackground("Nowhere");
  app.Step(0.1);
  CHECK(missing->HasFailed());
  CHECK(app.logger->TakeErrors().size() == 1);
}

TEST_CASE("a restart out of a click, a thousand times") {
  TemporaryFolder folder;
  int clicks = 0;
  // The loop calls this function for the first App and again after each Restart. Legacy passes
  // from call to call and has to be moved into the new App.
  AppLoop loop([&](Legacy legacy) {
    auto app = std::make_unique<App>(Files(folder.path, {}), std::move(legacy));
    Probe& probe = SceneObject::Create("Probe").Add<Probe>();
    // The HoldCounter is a temporary and gone after this statement, so the Hold in the routine
    // outlives its counter.
    probe.Keep(HoldCounter().Take());
    // Restart is asked for from within a timer of the App that is to be replaced. The raw pointer
    // is taken because the unique_ptr itself is returned from this function.
    After(0, probe.Do([&clicks, app = app.get()] {
      ++clicks;
      app->Restart();
    }));
    return app;
  });
  // A new App has its timer due in its first frame, so one Advance makes one click and one
  // restart.
  for (int i = 0; i < 1000; ++i) REQUIRE(loop.Advance(0.01));
  CHECK(clicks == 1000);
  loop.app().Quit();
  CHECK(!loop.Advance(0.01));
}

TEST_CASE("when a game ends, all hear of it before the first one is destroyed") {
  // Declared outside the block, because the reactions write to it while the App is being
  // destroyed.
  std::string steps;
  {
    TestApp app;
    for (const bool isActive : {true, false, true}) {
      Reaction& reaction = app.Make<Reaction>();
      reaction.whenQuit = [&steps] { steps += "quit "; };
      reaction.whenDestroyed = [&steps] { steps += "destroy "; };
      // The second object is switched off after it was made. It must still hear of the end, and be
      // destroyed like the others.
      reaction.Owner().SetActive(isActive);
    }
  }
  CHECK(steps == "quit quit quit destroy destroy destroy ");
}

TEST_CASE("a late reply after a restart does nothing") {
  auto first = std::make_unique<TestApp>();
  int replies = 0;
  Probe& probe = first->Make<Probe>();
  // A copy of the pointer, so that the inbox can still be posted to when its App is gone.
  const auto inbox = first->inbox;
  const Action reply(probe, [&replies] { ++replies; });
  // The join makes sure that the message is there before the Step which delivers it.
  std::thread([&] { inbox->Post([reply] { reply(); }); }).join();
  first->Step(0.1);
  CHECK(replies == 1);
  first.reset();

  TestApp second;
  // Two late ways in: the old inbox, which no App empties any more, and the new one, where the
  // message runs but the owner of reply is missing.
  inbox->Post([reply] { reply(); });
  second.inbox->Post([reply] { reply(); });
  second.Step(0.1);
  CHECK(replies == 1);
}

TEST_CASE("eight games step in eight threads at once") {
  std::vector<std::jthread> threads;
  std::atomic<int> updates = 0;
  for (int i = 0; i < 8; ++i) {
    // Create and FindObject aren't told which App is meant, so each thread has to find its own.
    threads.emplace_back([&updates] {
      TemporaryFolder folder;
      App app(Files(folder.path, {}));
      Probe& probe = SceneObject::Create("Probe").Add<Probe>();
      for (int frame = 0; frame < 500; ++frame) {
        SceneObject::Create("short").Add<Probe>().Count();
        // Destroys a short-lived object in every second frame, with its routine still running; the
        // others stay until the App ends.
        if (frame % 2) FindObject("short")->Destroy();
        app.Step(0.01);
      }
      updates += probe.updates;
    });
  }
  // Joins the threads. Without it updates would be read while they are still adding to it.
  threads.clear();
  CHECK(updates == 8 * 500);
}

TEST_CASE("game time standing still has no fixed steps, and a long frame has all of them") {
  TestApp app;
  Probe& probe = app.Make<Probe>();
  app.timeScale = 0;
  app.Advance(1);
  // One long second is divided into 20 frames. They take place even though game time doesn't move.
  CHECK(probe.updates == 20);
  CHECK(app.now == 0);
  app.timeScale = 1;
  app.Advance(2);
  CHECK(app.now == doctest::Approx(2));
}

TEST_CASE("a game that nobody looks at stands still, and does not catch up an hour") {
  TemporaryFolder folder;
  AppLoop loop([&](Legacy legacy) {
    return std::make_unique<App>(Files(folder.path, {}), std::move(legacy));
  });
  loop.app().Pause(true);
  CHECK(loop.Advance(1));
  CHECK(loop.app().now == 0);
  loop.app().Pause(false);
  CHECK(loop.Advance(3600));
  // Through the loop, an Advance of 3600 s moves game time by 1 s. Clock counts it in full, and
  // also the second spent in the pause: 1 + 3600.
  CHECK(loop.app().now == doctest::Approx(1));
  CHECK(loop.app().Clock() == doctest::Approx(3601));  // a countdown does
  // Quitting must get through to the loop while the game is paused, too.
  loop.app().Pause(true);
  loop.app().Quit();
  CHECK(!loop.Advance(1));
}

TEST_CASE("while the bot plays, pauses take no time, and an endless routine still lets go") {
  TestApp app;
  app.instant = true;
  Probe& probe = app.Make<Probe>();
  probe.Steps();
  // The wait for 0.5 s is over within the call, but the dots still need their frames.
  CHECK(probe.log == "12");  // frames are no pause
  // Its waits take no time now, so this loop would not come back if it weren't made to let go at
  // times. That the call returns is half of the test; n growing in later frames is the other.
  probe.Tick();
  const int ticks = probe.n;
  app.Step(0.01);
  app.Step(1);
  CHECK(probe.n > ticks);
}
