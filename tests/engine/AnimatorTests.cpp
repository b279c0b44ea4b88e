#include "TestApp.h"
#include "engine/Animator.h"
#include "engine/CanvasGroup.h"
#include "engine/Sprite.h"
#include "engine/Widget.h"

namespace {

// Writes down what clips call.
class ClipDiary : public Component {
  COMPONENT(ClipDiary, Component)

 public:
  void Note(const std::string& word) { log += word; }
  void Leave() { Owner().Destroy(); }
  void HideAgain() { Get<Animator>().Trigger("Hide"); }
  void Sow() {
    SceneObject& flower = App::State<Content>().Get<Template>("Flower").Instantiate();
    flower.Get<Animator>().Trigger("Grow");
  }
  void Update() override {
    if (!triggerInUpdate.empty()) Get<Animator>().Trigger(std::exchange(triggerInUpdate, {}));
  }

  std::string log, triggerInUpdate;
};
DESCRIBE(ClipDiary, Note, Leave, HideAgain, Sow)

class HookDiary : public StateBehaviour {
  COMPONENT(HookDiary, StateBehaviour)

 public:
  void OnStateEnter(Animator&, const StateInfo& info, int) override {
    log += "+" + std::string(info.name);
  }
  void OnStateExit(Animator&, const StateInfo& info, int) override {
    log += "-" + std::string(info.name);
  }

  std::string log;
};
DESCRIBE(HookDiary)

// An animator with these states, beside a ClipDiary, and above an object "Body" with a sprite.
Animator& Animate(TestApp& app, const std::string& states, const std::string& more = "") {
  app.Add("assets/test", R"({ "AnimatorController": { "states": {)" + states + "}" + more + "} }");
  app.Add("templates/Actor", R"({ "name": "Actor", "ClipDiary": {},
    "Animator": { "controller": "test" }, "children": [{ "name": "Body", "Sprite": {} }] })");
  return app.Make<Animator>("Actor");
}

SceneObject& Body(Animator& animator) { return animator.Owner().Child(0); }
std::string& LogOf(Animator& animator) { return animator.Get<ClipDiary>().log; }

}  // namespace

TEST_CASE("a clip's events come in order and once, however long the frame") {
  TestApp app;
  Animator& animator = Animate(app, R"_(
    "Open": { "events": [[0, "Note(a)"], [0.2, "Note(b)"], [0.2, "Note(c)"], [1, "Note(d)"]], "next": "Rest" },
    "Rest": { "events": [[0.5, "Note(e)"]] })_");
  SUBCASE("one frame") { app.Step(0.01), app.Step(2); }
  SUBCASE("many frames") { app.Play(2.5); }
  CHECK(LogOf(animator) == "abcde");
  app.Play(1);
  CHECK(LogOf(animator) == "abcde");
}

TEST_CASE("a looping clip calls in every round, also in several rounds of one frame") {
  TestApp app;
  Animator& animator =
      Animate(app, R"_("Spin": { "loop": true, "seconds": 0.5, "events": [[0.1, "Note(x)"]] })_");
  app.Step(0.01);
  app.Step(1.7);
  CHECK(LogOf(animator) == "xxxx");
  CHECK(animator.State().normalisedTime == doctest::Approx(3.4));
}

TEST_CASE("while the bot plays, a trigger has played its clips when it returns, up to a loop") {
  TestApp app;
  Animator& animator = Animate(app, R"_(
    "Rest": {},
    "Open": { "events": [[0, "Note(a)"], [0.2, "Note(b)"], [1, "Note(c)"]], "next": "Swing" },
    "Swing": { "loop": true, "seconds": 0.5, "events": [[0, "Note(d)"], [0.4, "Note(x)"]] },
    "Shut": { "events": [[0.5, "HideAgain"]] },
    "Hide": { "events": [[0.3, "Note(e)"]], "Body.active": [[0.2, false]] })_");
  app.Step(0.01);
  app.instant = true;
  animator.Trigger("Open");
  CHECK(LogOf(animator) == "abcd");
  animator.Trigger("Shut");
  CHECK(LogOf(animator) == "abcde");
  CHECK_FALSE(Body(animator).IsActive());
}

TEST_CASE("a trigger set in an update has changed the state by the end of that frame") {
  TestApp app;
  Animator& animator = Animate(app, R"("Shown": {}, "Hide": { "seconds": 0.4, "speed": 2 })");
  app.Play(0.1);
  animator.Get<ClipDiary>().triggerInUpdate = "Hide";
  app.Step(1 / 60.0);
  CHECK(animator.State().name == "Hide");
  CHECK(animator.State().seconds == doctest::Approx(0.2));
  CHECK(animator.State().normalisedTime == 0);
}

TEST_CASE("a trigger waits for the state that it leads from, and can be taken back") {
  TestApp app;
  Animator& animator = Animate(app, R"(
    "Rest": {}, "Jump": { "seconds": 0.5, "next": "Rest" }, "Land": { "from": ["Jump"], "seconds": 1 })");
  animator.Trigger("Land");
  app.Play(0.1);
  CHECK(animator.State().name == "Rest");
  SUBCASE("it waits") {
    animator.Trigger("Jump");
    app.Play(0.1);
    CHECK(animator.State().name == "Land");
  }
  SUBCASE("taken back") {
    animator.ResetTrigger("Land");
    animator.Trigger("Jump");
    app.Play(0.1);
    CHECK(animator.State().name == "Jump");
    app.Play(0.3);
    animator.Trigger("Jump");  // from its start
    app.Play(0.3);
    CHECK(animator.State().name == "Jump");
  }
}

TEST_CASE("flags lead from state to state as long as they are set, and layers follow one trigger") {
  TestApp app;
  Animator& animator = Animate(app, R"(
      "Idle": { "go": { "Blink": "close" } },
      "Blink": { "loop": true, "seconds": 0.2, "go": { "Idle": "!close" } },
      "Hide": { "seconds": 1 })",
      R"(, "layers": [{ "None": { "go": { "Few": "Stars > 0, Stars < 3", "All": "Stars = 3" } },
                        "Few": {}, "All": {}, "Hide": { "seconds": 2 } }])");
  animator.Set("close", true);
  animator.Set("Stars", 3);
  app.Play(0.5);
  CHECK(animator.State().name == "Blink");
  CHECK(animator.State(1).name == "All");
  animator.Set("close", false);
  app.Play(0.1);
  CHECK(animator.State().name == "Idle");
  animator.Trigger("Hide");
  app.Play(0.1);
  CHECK(animator.State().name == "Hide");
  CHECK(animator.State(1).seconds == 2);
}

TEST_CASE("clips move, turn, size, tint, show and change what lies below") {
  TestApp app;
  Animator& animator = Animate(app, R"("Show": {
    "Body.position": [[0, [1, 0]], [1, [3, 0], "linear"]],
    "Body.angles": [[0, 0], [1, [0, 180, 0], "linear"]],
    "Body.scale": [[0, 1], [1, 2, "linear"]],
    "Body.color": [[0, "#FF0000"], [1, "#0000FF", "linear"]],
    "Body.active": [[0.8, false]] })");
  app.Step(0.01);
  app.Step(0.5);
  SceneObject& body = Body(animator);
  CHECK(body.position == Vec3(2, 0, 0));
  CHECK(body.Angles().y == doctest::Approx(90));
  CHECK(body.scale == Vec3(1.5f));
  CHECK(body.Get<Sprite>().color == Color{0.5f, 0, 0.5f, 1});
  CHECK(body.IsActive());
  app.Step(0.5);
  CHECK(body.position == Vec3(3, 0, 0));
  CHECK(!body.IsActive());

  // After its end the clip lets go.
  body.position = {9, 9, 9};
  app.Step(0.1);
  CHECK(body.position == Vec3(9, 9, 9));
}

TEST_CASE("a clip without a key at its start begins where things are") {
  TestApp app;
  Animator& animator = Animate(app, R"(
    "Rest": {}, "Show": { "Body.alpha": [[1, 1]], "Body.angles": [[1, 10]] },
    "Hide": { "Body.alpha": [[1, 0, "linear"]] })");
  Sprite& sprite = Body(animator).Get<Sprite>();
  sprite.color.a = 0.5f;
  Body(animator).SetAngles({0, 0, 350});
  animator.Trigger("Show");
  app.Step(0.1);
  CHECK(sprite.color.a == 0.5f);
  app.Step(0.5);
  CHECK(sprite.color.a == doctest::Approx(0.75));
  CHECK(std::fmod(Body(animator).Angles().z + 1, 360) == doctest::Approx(1).epsilon(0.01));
  animator.Trigger("Hide");
  app.Step(0.1);
  app.Step(0.5);
  CHECK(sprite.color.a == doctest::Approx(0.375));
}

TEST_CASE("a clip moves what is there, while another part is lent to somebody") {
  TestApp app;
  Animator& animator = Animate(app, R"("Rest": {},
    "Go": { "on": "Go", "Body.angles": [[1, 90]], "angles": [[0, 0], [1, 90]] })");
  SceneObject& borrower = SceneObject::Create("Borrower");
  Body(animator).SetParent(&borrower);
  animator.Trigger("Go");
  app.Play(2);
  CHECK(animator.Owner().Angles().z == doctest::Approx(90));
  CHECK(borrower.Child(0).Angles().z == doctest::Approx(0));
}

TEST_CASE("a thing that a clip has shifted finds back to its place, also when clips interrupt") {
  TestApp app;
  Animator& animator = Animate(app, R"(
    "Rest": {}, "Drop": { "Body.shift": [[0, [0, 100]], [0.4, [0, 0]]], "Body.zoom": [[0, 0.5], [0.4, 1]] },
    "Rise": { "Body.shift": [[0.4, [0, 100]]], "Body.zoom": [[0.4, 0]] })");
  SceneObject& body = Body(animator);
  body.position = {5, 7, 0};
  body.scale = Vec3(2);
  animator.Trigger("Drop");
  app.Step(0);
  CHECK(body.position == Vec3(5, 107, 0));
  CHECK(body.scale == Vec3(1));
  for (const char* next : {"Rise", "Drop", "Rise", "Drop"}) {
    animator.Trigger(next);
    app.Play(0.13);
  }
  animator.Trigger("Rise");
  app.Play(0.5);
  CHECK(body.position == Vec3(5, 107, 0));
  CHECK(body.scale == Vec3(0));
  animator.Trigger("Drop");
  app.Play(0.5);
  CHECK(body.position == Vec3(5, 7, 0));
  CHECK(body.scale == Vec3(2));

  // Placed anew meanwhile, it stays there.
  body.position = {1, 1, 0};
  animator.Trigger("Drop");
  app.Play(0.5);
  CHECK(body.position == Vec3(1, 1, 0));
}

// A window that changed while the garden's buttons slid in left them outside for good.
TEST_CASE("a widget that slides in while its parent grows comes to rest at its edge") {
  TestApp app;
  app.Add("assets/bar", R"({ "AnimatorController": { "states": {
    "Rest": {}, "Show": { "Button.shift": [[0, [0, -90]], [0.4, [0, 0]]] } } } })");
  app.Add("templates/Bar", R"({ "name": "Bar", "Widget": { "size": [100, 100] },
    "Animator": { "controller": "bar" },
    "children": [{ "name": "Button", "position": [0, 10.1], "Widget": { "anchors": "Bottom" } }] })");
  Animator& bar = app.Make<Animator>("Bar");
  const Widget& button = bar.Owner().Child(0).Get<Widget>();
  for (const float height : {333.3f, 720.0f, 100.7f}) {
    bar.Trigger("Show");
    app.Play(0.1);
    bar.Get<Widget>().SetSize({100, height});
    app.Play(0.1);
    bar.Trigger("Show");
    app.Play(0.5);
    CHECK(button.AnchoredPosition().y == doctest::Approx(10.1f));
  }
}

TEST_CASE("what a clip calls may destroy the object or trigger the next clip") {
  TestApp app;
  Animator& animator = Animate(app, R"_(
    "Show": { "events": [[0.1, "HideAgain"], [0.2, "Note(s)"]] },
    "Hide": { "events": [[0.1, "Leave"], [0.1, "Note(never)"]] })_");
  const Ref<SceneObject> object = animator.Owner();
  app.Step(0.01);
  app.Step(0.5);
  CHECK(LogOf(animator) == "s");
  app.Step(0.01);
  CHECK(object);
  app.Step(0.5);
  CHECK(!object);
}

TEST_CASE("what a clip makes appear is seen as its own clip begins, not for a moment whole") {
  TestApp app;
  app.Add("assets/grow", R"({ "AnimatorController": { "states": {
    "Rest": {}, "Grow": { "zoom": [[0, 0.1], [1, 1]] } } } })");
  app.Add("templates/Flower", R"({ "name": "Flower", "Animator": { "controller": "grow" } })");
  Animate(app, R"_("Open": { "events": [[0.1, "Sow"]] })_");
  app.Step(0.05);
  app.Step(0.1);
  CHECK(FindObject("Flower")->scale.x == doctest::Approx(0.1));
}

TEST_CASE("an animator keeps its state while its object is away, and stands still at speed 0") {
  TestApp app;
  Animator& animator = Animate(app, R"_("Show": { "seconds": 1, "events": [[0.5, "Note(x)"]] })_");
  app.Step(0.01);
  app.Step(0.3);
  animator.Owner().SetActive(false);
  app.Play(2);
  CHECK(animator.State().normalisedTime == doctest::Approx(0.3));
  animator.Owner().SetActive(true);
  animator.speed = 0;
  app.Play(2);
  CHECK(LogOf(animator) == "");
  animator.speed = 1;
  app.Play(0.3);
  CHECK(LogOf(animator) == "x");
}

TEST_CASE("code on a state hears when it is entered and left, for each animator by itself") {
  TestApp app;
  Animator& animator = Animate(app, R"(
    "Rest": {}, "Open": { "behaviours": [{ "HookDiary": {} }], "seconds": 0.1, "next": "Rest" })");
  Animator& other = app.Make<Animator>("Actor");
  animator.Trigger("Open");
  app.Play(0.5);
  CHECK(animator.Behaviour<HookDiary>()->log == "+Open-Open");
  CHECK(other.Behaviour<HookDiary>()->log == "");
}

TEST_CASE("an animator plays from where it is told, and an unknown name does nothing") {
  TestApp app;
  Animator& animator = Animate(app, R"_(
    "Rest": {}, "Show": { "seconds": 2, "events": [[0.5, "Note(a)"], [1.5, "Note(b)"]] })_");
  CHECK(animator.FirstClipLength() == 2);
  animator.Play("Show", 0, 0.5f);
  CHECK(animator.State().name == "Show");
  app.Play(2);
  CHECK(LogOf(animator) == "b");
  animator.Play("Nothing");
  animator.Trigger("Nothing");
  CHECK(animator.State().name == "Show");
}

TEST_CASE("content names what an animator lacks") {
  const struct {
    const char* state;
    const char* error;
  } cases[] = {
      {R"({ "Head.scale": [[0, 1]] })", "moves 'Head.scale', but there is no such object"},
      {R"({ "alpha": [[0, 1]] })", "nor a CanvasGroup to fade"},
      {R"({ "events": [[0, "Fly"]] })", "No component beside the animator has the operation 'Fly'"},
      {R"_({ "events": [[0, "Leave(now)"]] })_", "A clip can't call 'Leave(now)' like this"},
      {R"({ "next": "Gone" })", "names no state with 'Gone'"},
      {R"({ "Body.size": [[0, 1]] })", "'Body.size' is no field of a state"},
      {R"({ "Body.scale": [[1, 1], [0, 1]] })", "not in the order of their times"},
  };
  for (const auto& [state, error] : cases) {
    CAPTURE(error);
    TestApp app;
    try {
      Animate(app, R"("Show": )" + std::string(state));
      FAIL_CHECK("It was accepted");
    } catch (const std::exception& thrown) {
      CHECK(std::string(thrown.what()).find(error) != std::string::npos);
    }
  }

  TestApp app;
  Animator& animator = Animate(app, R"_("Show": { "events": [[0, "Note(x)"]] }, "Hide": {})_");
  CHECK_NOTHROW(animator.NeedsTriggers({"Show", "Hide"}));
  CHECK_NOTHROW(animator.NeedsCalls({"Note"}));
  CHECK_THROWS_WITH(animator.NeedsTriggers({"Open"}), "test has no trigger 'Open'");
  CHECK_THROWS_WITH(animator.NeedsCalls({"Leave"}), "test has no clip that calls 'Leave'");
}

TEST_CASE("a pooled object's clips go on in its next life") {
  TestApp app;
  Animator& animator =
      Animate(app, R"("Pulse": { "loop": true, "Body.scale": [[0, 1], [1, 2], [2, 1]] })");
  app.Play(0.5);
  animator.Owner().SetActive(false);
  animator.Owner().Renew();
  Body(animator).scale = Vec3(1);
  animator.Owner().SetActive(true);
  app.Play(0.5);
  CHECK(Body(animator).scale.x > 1.5f);
}

TEST_CASE("a popup comes and goes by the shared animator, also when the player changes his mind") {
  TestApp app({Folder(PROJECT_FOLDER "/content")});
  app.Add(
      "templates/Notice", R"({ "name": "Notice", "Animator": { "controller": "animators/Popup" },
    "children": [{ "name": "Veil", "Sprite": {} }, { "name": "Panel", "position": [3, 4], "CanvasGroup": {} }] })");
  Animator& popup = app.Make<Animator>("Notice");
  SceneObject& panel = popup.Owner().Child(1);
  const float& alpha = panel.Get<CanvasGroup>().alpha;

  popup.Trigger("Show");
  app.Step(0.01);
  CHECK(alpha == 0);
  app.Play(0.1);
  popup.Trigger("Hide");
  app.Play(0.1);
  popup.Trigger("Show");
  app.Play(0.5);
  CHECK(alpha == 1);
  CHECK(panel.position == Vec3(3, 4, 0));
  CHECK(panel.scale == Vec3(1));
  popup.Trigger("Hide");
  app.Play(0.5);
  CHECK(alpha == 0);
}
