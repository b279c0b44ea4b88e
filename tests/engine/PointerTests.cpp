/*
 * Checks what fingers, the mouse wheel and keys do to widgets, to the board behind them and to
 * panels for developers. Most scenes are built from JSON by TestScreen. A TestFinger's taps can be
 * checked right after the call, while events pushed into Input by hand wait for the next Step.
 * Touched components write what they are told into the one Told of the running app, so a single
 * string shows the order across objects.
 */
#include <SDL_keycode.h>
#include <imgui.h>

#include "TestFinger.h"
#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/CanvasGroup.h"
#include "engine/Collider.h"
#include "engine/Dropdown.h"
#include "engine/InputField.h"
#include "engine/Panels.h"
#include "engine/Scenes.h"
#include "engine/ScrollBar.h"
#include "engine/ScrollView.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "engine/Toggle.h"

namespace {

// What fingers have done, to whom: "Card.down Card.up ".
struct Told {
  // Crossings are kept apart, so that a test of presses need not list them. They carry a sign and
  // the finger's number: "+b1 " is finger 1 entering b.
  std::string presses, crossings;
};

class Touched : public Component, public PointerEvents {
  COMPONENT(Touched, Component)

 public:
  void OnPointerDown(const Pointer&) override { presses() += Owner().name + ".down "; }
  void OnPointerUp(const Pointer&) override { presses() += Owner().name + ".up "; }
  void OnPointerClick(const Pointer&) override { presses() += Owner().name + ".click "; }
  void OnPointerEnter(const Pointer& pointer) override { Cross("+", pointer); }
  void OnPointerExit(const Pointer& pointer) override { Cross("-", pointer); }

 private:
  static std::string& presses() { return App::State<Told>().presses; }
  void Cross(const std::string& how, const Pointer& pointer) {
    App::State<Told>().crossings += how + Owner().name + std::to_string(pointer.finger) + " ";
  }
};
DESCRIBE(Touched)

// A screen with a board of one card in its middle, behind a canvas.
struct TestScreen : TestApp {
  // Both texts are pasted into the scene as they are: widgets becomes the children of the canvas,
  // separated by commas, and canvas the settings of its component. The card lies at the origin in
  // front of the camera, so a tap in the middle of the screen meets it when no widget takes the
  // tap.
  explicit TestScreen(const std::string& widgets, const std::string& canvas = "{}") {
    Add("scenes/Screen", R"({ "children": [
      { "name": "Camera", "tag": "MainCamera", "position": [0, 0, -10], "Camera": {} },
      { "name": "Card", "Collider": { "size": [2, 2, 0.1] }, "Touched": {} },
      { "name": "Canvas", "Canvas": )" +
                             canvas + R"(, "children": [)" + widgets + "] } ] }");
    State<Scenes>().Load("Screen");
  }

  // Paths start below the canvas and must lead to an object, since the result is dereferenced.
  SceneObject& At(const std::string& path) { return *FindObject("Canvas")->At(path); }
  template <class T>
  T& Get(const std::string& path) {
    return At(path).Get<T>();
  }

  TestFinger finger{*this, 1};
};

// Half of 1280 by 720. Pointer positions count upwards, so subtracting from y goes down the
// screen.
constexpr Vec2 middle(640, 360);

}  // namespace

TEST_CASE("the front widget keeps the tap from everything behind it, the board too") {
  // Left without its closing brace, so that a row can add fields or children before it ends the
  // object.
  const std::string a =
      R"({ "name": "a", "Widget": { "size": [100, 100] }, "Image": {}, "Touched": {})";
  const std::string b =
      R"({ "name": "b", "Widget": { "size": [100, 100] }, "Image": {}, "Touched": {})";
  const struct {
    const char* what;
    std::string widgets;
    const char* canvas;
    // The one object that is told down, up and click. Empty means that the tap is swallowed, and
    // not even the card behind hears of it.
    const char* taken;
  } cases[] = {
      {"the later of two siblings", a + "}, " + b + "}", "{}", "b"},
      {"a child before its parent", a + R"(, "children": [)" + b + "} ] }", "{}", "b"},
      {"a picture for the object above it that listens",
          a + R"(, "children": [ { "Widget": { "size": [50, 50] }, "Image": {} } ] })", "{}", "a"},
      {"a panel that nobody listens to", R"({ "Widget": { "size": [50, 50] }, "Image": {} })", "{}",
          ""},
      {"not a picture that lets taps through",
          a + R"(}, { "Widget": { "size": [50, 50] }, "Image": { "catchesTaps": false } })", "{}",
          "a"},
      {"not a group that lets taps through",
          a + R"(}, { "CanvasGroup": { "blocksTaps": false }, "children": [)" + b + "} ] }", "{}",
          "a"},
      {"not what is clipped away", a + R"(}, { "position": [200, 0],
          "Widget": { "size": [100, 100] }, "ClipArea": {}, "children": [
          { "position": [-200, 0], "Widget": { "size": [100, 100] }, "Image": {} } ] })",
          "{}", "a"},
      {"not what is switched off", a + R"(, "active": false })", "{}", "Card"},
      {"not a canvas behind the board", a + "}", R"({ "sortingLayer": "Background" })", "Card"},
      {"an overlay", a + "}", R"({ "mode": "Overlay" })", "a"},
      {"the card, where no widget is", "", "{}", "Card"},
  };
  // Each row gets a new app and with it an empty Told. In the row on clipping, the clip area spans
  // x from 150 to 250, but its picture lies at 200 - 200 = 0: under the finger, yet cut away, so a
  // is hit.
  for (const auto& [what, widgets, canvas, taken] : cases) {
    CAPTURE(what);
    TestScreen app(widgets, canvas);
    app.finger.Tap(middle);
    const std::string name = taken;
    CHECK(App::State<Told>().presses ==
          (name.empty() ? "" : name + ".down " + name + ".up " + name + ".click "));
  }
}

TEST_CASE("a click ends where it began, and fingers are told apart") {
  TestScreen app(R"({ "name": "a", "Widget": { "size": [100, 100] }, "Image": {}, "Touched": {},
    "children": [ { "name": "b", "Widget": { "size": [50, 50] }, "Image": {}, "Touched": {} } ] })");
  TestFinger second{app, 2};
  // b reaches 25 units from the middle and a 50, so at 40 there is a alone. Finger 1 goes down on
  // b and is lifted over a: b hears the up but gets no click. The click on a is that of finger 2,
  // which stayed there.
  app.finger.Press(middle);
  second.Press(middle + Vec2(40, 0));
  app.finger.MoveTo(middle + Vec2(-40, 0)).Lift();
  second.Lift();
  CHECK(App::State<Told>().presses == "b.down a.down b.up a.up a.click ");
  // Entering b enters its parent a as well. Finger 1 leaves b when it moves, and a when it is
  // lifted.
  CHECK(App::State<Told>().crossings == "+b1 +a1 +a2 -b1 -a1 -a2 ");
}

TEST_CASE("a tap shorter than a frame is still a tap") {
  TestScreen app("");
  Input& input = App::State<Input>();
  // All four events are in the queue before the first step. Five steps leave room for one phase
  // per frame and an idle frame at the end.
  for (const auto kind : {InputEvent::Kind::Press, InputEvent::Kind::Release,
           InputEvent::Kind::Press, InputEvent::Kind::Release}) {
    input.Push({.kind = kind, .pointer = 1, .position = middle});
  }
  std::vector<TouchPhase> phases;
  for (int i = 0; i < 5; ++i) {
    app.Step(0.01);
    for (const Touch& touch : input.Touches()) phases.push_back(touch.phase);
  }
  using enum TouchPhase;
  CHECK(phases == std::vector{Began, Ended, Began, Ended});
  CHECK(App::State<Told>().presses == "Card.down Card.up Card.click Card.down Card.up Card.click ");
}

// ---- Buttons and the like

TEST_CASE("a button runs its bindings and its latest listener, while it is switched on") {
  // The delimiter x is needed because the binding holds a parenthesis followed by a quote, which
  // would end a plain raw string. Its path climbs from Ok over Group to the canvas and goes down
  // to Switch.
  TestScreen app(R"x({ "name": "Group", "CanvasGroup": {}, "children": [
    { "name": "Ok", "Widget": { "size": [100, 50] }, "Image": {},
      "Button": { "click": ["../../Switch:Toggle.SetOn(true)"]
}
} ]
},
    { "name": "Switch", "position": [300, 0], "Widget": { "size": [100, 50] }, "Image": {},
      "Toggle": {} })x");
  Button& button = app.Get<Button>("Group/Ok");
  std::string heard;
  button.SetListener(button.Do([&] { heard += "first "; }));
  // Replaces the first listener, while AddListener below keeps this one. The binding from the
  // scene is touched by neither, so the toggle is switched on as well.
  button.SetListener(button.Do([&] { heard += "second "; }));
  button.AddListener(button.Do([&] { heard += "third "; }));
  app.finger.Tap(middle);
  CHECK(heard == "second third ");
  CHECK(app.Get<Toggle>("Switch").IsOn());

  button.interactable = false;
  app.finger.Tap(middle);
  // Back on, so that the next tap is held back by the group alone.
  button.interactable = true;
  app.Get<CanvasGroup>("Group").interactable = false;
  app.finger.Tap(middle);
  CHECK(heard == "second third ");
}

TEST_CASE("a button destroyed in its own click is harmless") {
  TestScreen app(R"({ "name": "Popup", "Widget": { "size": [400, 300] }, "Image": {}, "children": [
    { "name": "Close", "Widget": { "size": [100, 50] }, "Image": {}, "Button": {} } ] })");
  Button& button = app.Get<Button>("Popup/Close");
  int told = 0;
  button.SetListener(button.Do([&] { app.At("Popup").Destroy(); }));
  // Tied to the card and not to the button, so it can still run after the first listener has
  // destroyed the popup. The reference to the button must not be used after the tap.
  button.AddListener(Action(*FindObject("Card"), [&] { ++told; }));
  app.finger.Tap(middle);
  CHECK(told == 1);
  app.finger.Tap(middle);
  CHECK(App::State<Told>().presses == "Card.down Card.up Card.click ");
}

TEST_CASE("a slider follows a finger between its ends") {
  TestScreen app(R"({ "name": "Volume", "Widget": { "size": [200, 40] }, "Image": {},
    "Slider": { "maximum": 10, "wholeNumbers": true, "fill": "Fill", "knob": "Knob" }, "children": [
      { "name": "Fill", "Widget": { "anchors": "Fill" } },
      { "name": "Knob", "Widget": { "size": [40, 40] }, "Image": {} } ] })");
  Slider& slider = app.Get<Slider>("Volume");
  std::vector<float> heard;
  slider.SetListener(slider.Do([&](float value) { heard.push_back(value); }));
  app.finger.Press(middle).MoveTo(middle + Vec2(62, 0)).MoveTo(middle + Vec2(500, 0)).Lift();
  // The middle is 5 of 10. At 62 further the finger is at 162 of 200 units, which is 8.1 and
  // becomes 8. Beyond the end the value stays at 10, and lifting tells nothing new.
  CHECK(heard == std::vector<float>{5, 8, 10});
  CHECK(app.Get<Widget>("Volume/Fill").Size().x == 200);
  CHECK(app.At("Volume/Knob").position.x == 100);
}

TEST_CASE("a choice opens its list in front, and a tap takes it") {
  TestScreen app(R"({ "name": "Language", "Widget": { "size": [200, 40] }, "Image": {},
    "Dropdown": { "options": ["Deutsch", "English"], "label": "Label", "list": "List",
                  "row": "List/Row" },
    "children": [ { "name": "Label", "Text": {} },
      { "name": "List", "position": [0, -20], "Widget": { "anchors": "Bottom", "pivot": [0.5, 1],
          "size": [200, 0] }, "ListLayout": {}, "children": [
        { "name": "Row", "Widget": { "size": [200, 40] }, "Image": {}, "Button": {},
          "children": [ { "Text": {} } ] } ] } ] },
    { "name": "Later", "Widget": { "size": [400, 400] }, "Image": { "catchesTaps": false } })");
  Dropdown& dropdown = app.Get<Dropdown>("Language");
  CHECK(app.Get<Text>("Language/Label").GetText() == "Deutsch");
  // The second tap goes down by half the field (20), the gap (20), the first row (40) and half of
  // the second (20), which is English. Later covers this place, too, but lets taps through.
  app.finger.Tap(middle).Tap(middle - Vec2(0, 20 + 20 + 40 + 20));
  CHECK(dropdown.Value() == 1);
  CHECK(app.Get<Text>("Language/Label").GetText() == "English");
  CHECK(!app.At("Language/List").IsActive());

  app.finger.Tap(middle);
  CHECK(FindObject("List"));
  // The list is open at this moment and must not stay behind when its owner goes.
  app.At("Language").Destroy();
  CHECK(!FindObject("List"));
}

// ---- Scrolling

static const std::string scrollList = R"({ "name": "View", "Widget": { "size": [200, 100] },
  "Image": {}, "ClipArea": {}, "ScrollView": { "content": "List", "verticalBar": "Bar" }, "children": [
    { "name": "List", "Widget": { "anchors": "FillTop" }, "ListLayout": {}, "children": [
      { "name": "a", "Widget": { "size": [200, 250] }, "Image": {}, "Button": {} },
      { "name": "b", "Widget": { "size": [200, 250] }, "Image": {}, "Button": {} } ] },
    { "name": "Bar", "Widget": { "anchors": "FillRight", "size": [20, 0] }, "Image": {},
      "ScrollBar": { "thumb": "Thumb" }, "children": [
        { "name": "Thumb", "Widget": { "anchors": "Fill" }, "Image": {} } ] } ] })";

TEST_CASE("a scroll view takes a drag from its buttons, swings out and springs back") {
  TestScreen app(scrollList);
  ScrollView& view = app.Get<ScrollView>("View");
  int clicks = 0;
  app.Get<Button>("View/List/a").SetListener(view.Do([&] { ++clicks; }));
  // 1 is the top and 0 the bottom. The view shows 100 units of a list of 2 * 250 = 500, so 400 are
  // left to scroll.
  CHECK(view.NormalizedPosition().y == 1);

  app.finger.Press(middle);
  // Small steps, so that no more than the first 8 units are lost: 32 of 400 are scrolled, and 1 -
  // 0.08 = 0.92.
  for (int i = 1; i <= 10; ++i) app.finger.MoveTo(middle + Vec2(0, 4 * i));
  CHECK(view.NormalizedPosition().y == doctest::Approx(0.92f));  // it begins after 8 of 40 units
  app.finger.Lift();
  CHECK(clicks == 0);
  app.Play(3);
  // The list swings on after the lift: less than 0.85 means more than 60 units in place of the 32
  // dragged.
  CHECK(view.NormalizedPosition().y < 0.85f);

  view.ScrollToTop();
  app.finger.Press(middle).MoveTo(middle - Vec2(0, 40));
  CHECK(view.NormalizedPosition().y > 1);
  app.finger.Lift();
  app.Play(1);
  CHECK(view.NormalizedPosition().y == doctest::Approx(1));

  app.finger.Tap(middle);
  CHECK(clicks == 1);
  // With the view switched off the button keeps its press. 40 units lower the finger is still on
  // a, which is 250 high, so the drag ends as a click.
  view.SetEnabled(false);
  app.finger.Press(middle).MoveTo(middle - Vec2(0, 40)).Lift();
  CHECK(clicks == 2);
}

TEST_CASE("a scroll view and its bar move each other") {
  TestScreen app(scrollList);
  ScrollView& view = app.Get<ScrollView>("View");
  ScrollBar& bar = app.Get<ScrollBar>("View/Bar");
  view.SetVerticalPosition(0.25f);
  CHECK(bar.Value() == doctest::Approx(0.25f));
  CHECK(app.Get<Widget>("View/Bar/Thumb").Size().y == doctest::Approx(20));
  bar.SetValue(1);
  CHECK(view.NormalizedPosition().y == 1);

  // The thumb is a fifth of the bar: to its lower end it moves 80 units.
  app.finger.Press(middle + Vec2(90, 45)).MoveTo(middle + Vec2(90, 5)).Lift();
  // The finger went 40 of those 80 units, half the way. Its x of 90 is on the bar, which covers 80
  // to 100 from the middle.
  CHECK(view.NormalizedPosition().y == doctest::Approx(0.5f));

  app.Get<Widget>("View/List/b").SetSize({200, 50});
  app.Get<Widget>("View/List/a").SetSize({200, 30});
  app.Play(1);
  // Both buttons together are 80 units high, less than the 100 in view. With nothing to scroll,
  // the list rests at the top, 50 above the middle.
  CHECK(view.NormalizedPosition().y == 1);
  CHECK(app.At("View/List").position.y == 50);
}

TEST_CASE("the wheel scrolls the list under the mouse") {
  TestScreen app(scrollList);
  Input& input = App::State<Input>();
  // Has to come before the scroll, which counts for the place where the mouse was last.
  input.Push({.kind = InputEvent::Kind::Move, .position = middle});
  input.Push({.kind = InputEvent::Kind::Scroll, .scroll = {0, -1}});  // it tells no place
  app.Step(0.01);
  CHECK(app.Get<ScrollView>("View").NormalizedPosition().y == doctest::Approx(0.8f));
}

// ---- Writing

TEST_CASE("a key that is held down is pressed once") {
  TestApp app;
  Input& input = App::State<Input>();
  int presses = 0;
  for (int i = 0; i < 3; ++i) {
    // The same key goes down again with no up in between, as a keyboard repeats it.
    input.Push({.kind = InputEvent::Kind::KeyDown, .key = SDLK_ESCAPE});
    app.Step(0.01);
    presses += input.WasBackPressed();
  }
  CHECK(presses == 1);
  CHECK(input.IsDown(SDLK_ESCAPE));
}

TEST_CASE("what is typed goes to the field with the focus and to nothing else") {
  TestScreen app(R"({ "name": "Name", "Widget": { "size": [300, 50] }, "Image": {},
    "InputField": { "maxLength": 8, "label": "Label", "placeholder": "Hint" }, "children": [
      { "name": "Label", "Widget": { "anchors": "Fill" }, "Text": { "style": { "align": "Left" } } },
      { "name": "Hint", "Text": { "text": "Your name" } } ] })");
  InputField& field = app.Get<InputField>("Name");
  std::vector<std::string> ended;
  field.SetEndListener(field.Do([&](const std::string& text) { ended.push_back(text); }));
  // Steps after the down and leaves the up for the next step, so that WasPressed and
  // WasBackPressed can still be asked about the frame of the press.
  const auto press = [&](int key) {
    App::State<Input>().Push({.kind = InputEvent::Kind::KeyDown, .key = key});
    app.Step(0.01);
    App::State<Input>().Push({.kind = InputEvent::Kind::KeyUp, .key = key});
  };
  const auto type = [&](const char* text) {
    App::State<Input>().Push({.kind = InputEvent::Kind::Text, .text = text});
    app.Step(0.01);
  };

  // No field has the focus yet, so the text goes nowhere, while the key can still be asked for.
  type("lost");
  press(SDLK_t);
  CHECK(App::State<Input>().WasPressed(SDLK_t));
  CHECK(field.GetText().empty());

  app.finger.Tap(middle);
  CHECK(field.HasFocus());
  type("Zoë");
  press(SDLK_BACKSPACE);
  type("ë <b>");
  press(SDLK_HOME);
  press(SDLK_DELETE);
  // Backspace has taken the first ë and delete the Z, which leaves 6 letters and the cursor at the
  // start. The limit of 8 has room for two more, so Ch goes in and the rest is dropped. ë counts
  // as one letter despite its two bytes in UTF-8.
  type("Ch!loé");
  CHECK(field.GetText() == "Choë <b>");
  // With the focus, escape ends the writing and does not count as back; without it, at the end of
  // the test, it does.
  press(SDLK_ESCAPE);
  CHECK(!App::State<Input>().WasBackPressed());
  CHECK(!field.HasFocus());

  app.finger.Tap(middle).Tap(middle + Vec2(0, 200));
  CHECK(!field.HasFocus());
  CHECK(ended == std::vector<std::string>{"Choë <b>", "Choë <b>"});
  press(SDLK_ESCAPE);
  CHECK(App::State<Input>().WasBackPressed());
}

TEST_CASE("what an input method composes is seen at the cursor, and counts when it is done") {
  TestScreen app(R"({ "name": "Name", "Widget": { "size": [300, 50] }, "Image": {},
    "InputField": { "maxLength": 5, "label": "Label" }, "children": [
      { "name": "Label", "Widget": { "anchors": "Fill" }, "Text": { "style": { "align": "Left" } } } ] })");
  InputField& field = app.Get<InputField>("Name");
  const auto happens = [&](InputEvent event) {
    App::State<Input>().Push(std::move(event));
    app.Step(0.01);
  };
  field.Focus();
  happens({.kind = InputEvent::Kind::Text, .text = "ab"});
  happens({.kind = InputEvent::Kind::KeyDown, .key = SDLK_LEFT});
  happens({.kind = InputEvent::Kind::Composition, .text = "かん"});
  happens({.kind = InputEvent::Kind::KeyDown, .key = SDLK_BACKSPACE});  // it is the method's own
  CHECK(app.Get<Text>("Name/Label").GetText() == "aかんb");
  CHECK(field.GetText() == "ab");
  happens({.kind = InputEvent::Kind::Text, .text = "漢"});
  CHECK(field.GetText() == "a漢b");

  // A letter may be made of several signs: two here have two.
  happens({.kind = InputEvent::Kind::Text, .text = "กิกิก"});
  // Three letters arrive, the last of them a single sign. The field holds 3 of 5, so the first two
  // fit, and the backspace below takes both signs of one letter.
  CHECK(field.GetText() == "a漢กิกิb");
  happens({.kind = InputEvent::Kind::KeyDown, .key = SDLK_BACKSPACE});
  CHECK(field.GetText() == "a漢กิb");
  happens({.kind = InputEvent::Kind::Composition, .text = "c"});
  field.EndEdit();  // as when the player taps on a button
  // Ending the edit keeps what was being composed and puts it at the cursor.
  CHECK(field.GetText() == "a漢กิcb");
}

// ---- For developers

namespace {

class TestPanel : public Component, public PanelEvents {
  COMPONENT(TestPanel, Component)

 public:
  void OnPanels() override {
    // Covers the left half of the screen, so that a tap with x below 640 meets the panel and one
    // above it does not.
    ImGui::SetNextWindowPos({0, 0});
    ImGui::SetNextWindowSize({640, 720});
    ImGui::Begin("Tests", nullptr, ImGuiWindowFlags_NoDecoration);
    if (ImGui::Button("Win", {400, 100})) ++wins;
    ImGui::InputText("Level", level, sizeof(level));
    // End is not reached, so ImGui's window is still open when the exception leaves. The test goes
    // on using the panel afterwards, so the caller of OnPanels has to cope with that.
    if (fails) throw std::runtime_error("failed in between");
    ImGui::End();
  }

  int wins = 0;
  bool fails = false;
  char level[20] = "";
};
DESCRIBE(TestPanel)

}  // namespace

TEST_CASE("a developer's panel keeps its taps and keys, while game time stands still") {
  TestScreen app("");
  TestPanel& panel = app.Make<TestPanel>();
  app.timeScale = 0;
  app.Step(0.01);
  // Pointers count from the bottom, ImGui from the top: 720 - 660 = 60 is on the button, which is
  // 100 high. The later tap at 595 is 125 from the top, on the text field below it.
  app.finger.Tap({200, 660});
  CHECK(panel.wins == 1);
  panel.fails = true;
  app.Step(0.01);
  panel.fails = false;
  CHECK(app.logger->TakeErrors() ==
        std::vector<std::string>{"In Screen/TestPanel:TestPanel: failed in between"});

  app.finger.Tap({200, 595});
  app.Step(0.01);
  App::State<Input>().Push({.kind = InputEvent::Kind::Text, .text = "42"});
  App::State<Input>().Push({.kind = InputEvent::Kind::KeyDown, .key = SDLK_t});
  app.Step(0.01);
  CHECK(panel.level == std::string("42"));
  CHECK(!App::State<Input>().WasPressed(SDLK_t));
  CHECK(App::State<Told>().presses.empty());

  // x is 650, just beside the panel, so the card is hit. The last tap, at 630, is where the panel
  // was, and reaches the card only because the panel has been destroyed.
  app.finger.Tap(middle + Vec2(10, 0));
  CHECK(App::State<Told>().presses == "Card.down Card.up Card.click ");
  App::State<Told>().presses.clear();
  panel.Owner().Destroy();
  app.Step(0.01);
  app.finger.Tap(middle - Vec2(10, 0));
  CHECK(App::State<Told>().presses == "Card.down Card.up Card.click ");
}
