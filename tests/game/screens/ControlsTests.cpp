/*
 * Tests the small controls of the screens: theme colours, held buttons, a running counter, words
 * that react to taps, a stick, and widgets that make room for a banner. ControlsScreen builds a
 * scene from JSON fragments, with managers, a camera and a canvas, and At finds a widget on that
 * canvas; simpler cases use a bare TestApp. Touches come from TestFinger, time passes in Play, and
 * results are read from the components. Files and content must be ready before a ControlsScreen is
 * made, since its constructor loads the scene.
 */
#include <fstream>

#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Scenes.h"
#include "engine/Screen.h"
#include "engine/TestFinger.h"
#include "framework/ManagersContainer.h"
#include "game/TestModel.h"
#include "model/TranslationsManager.h"
#include "screens/controls/AnalogController.h"
#include "screens/controls/ColorController.h"
#include "screens/controls/CommonWidgets.h"
#include "screens/controls/MoveIfBannerEnabled.h"
#include "screens/controls/RepeatButtons.h"

namespace {

// A canvas with some widgets, and the managers that they ask.
struct ControlsScreen : TestApp {
  // Both strings are spliced into JSON arrays, so several objects need commas between them, and no
  // managers at all leaves an empty array.
  explicit ControlsScreen(const std::string& widgets, const std::string& managers = "",
      std::vector<Folder> content = {})
      : TestApp(std::move(content)) {
    Add("assets/events/LanguageUpdated", R"({ "GameEvent": {} })");
    Add("scenes/Controls", R"({ "children": [
      { "name": "Managers", "ManagersContainer": {}, "children": [)" +
                               managers + R"(] },
      { "name": "Camera", "tag": "MainCamera", "position": [0, 0, -10], "Camera": {} },
      { "name": "Canvas", "Canvas": {}, "children": [)" +
                               widgets + "] } ] }");
    State<Scenes>().Load("Controls");
  }
  // The path starts below Canvas and has to lead to an object, as the result is dereferenced.
  SceneObject& At(const std::string& path) { return *FindObject("Canvas")->At(path); }
};

// Keeps words in the order of the calls, with a space after each. Note is listed in DESCRIBE, and
// the event handlers further down call it by that name.
class WordDiary : public Component {
  COMPONENT(WordDiary, Component)

 public:
  void Note(const std::string& word) { words += word + " "; }
  std::string words;
};
DESCRIBE(WordDiary, Note)

}  // namespace

TEST_CASE("what has a colour of the theme wears it, and stays as transparent as it was") {
  // The rows also show what goes first: a colorName beats a category, and a name that is not
  // defined gives white.
  const struct {
    const char* controller;
    Color color;
  } cases[] = {
      {"{}", {0.458f, 0.812f, 0.855f, 0.5f}},
      {R"({ "category": "THIRD_COLOR" })", {0.71f, 0.71f, 0.71f, 0.5f}},
      {R"({ "category": "TERTIARY_COLOR" })", {0, 0, 0, 0.5f}},  // the theme lacks it
      {R"({ "category": "FONT_COLOR" })", {1, 0, 0, 0.5f}},      // and has a name of its own for it
      {R"({ "colorName": "sky", "category": "FONT_COLOR" })", {0, 0, 1, 0.5f}},
      {R"({ "colorName": "nobody's" })", {1, 1, 1, 0.5f}},
      {R"({ "repeater": "theme/Grass" })", {0, 1, 0, 0.5f}},
  };
  for (const auto& expected : cases) {
    CAPTURE(expected.controller);
    TestApp app;
    app.Add("assets/theme/Grass", R"({ "ColorRepeater": {} })");
    app.Add("templates/Managers", R"({ "ManagersContainer": {}, "children": [ { "ColorManager": {
      "namedColors": [ { "name": "FONT_COLOR", "color": "#FF0000" }, { "name": "sky", "color": "#0000FF" } ],
      "colorsRepeaters": [ { "repeater": "theme/Grass", "color": "#00FF00" } ] } } ] })");
    app.Make<ManagersContainer>("Managers");
    app.Add("templates/Painted",
        std::string(R"({ "Image": { "color": "#12345680" }, "ColorController": )") +
            expected.controller + " }");
    // No frame is played after Make, so the colour has to be on the image by then.
    const Color color = app.Make<Image>("Painted").color;
    CHECK(color.r == expected.color.r);
    CHECK(color.g == expected.color.g);
    CHECK(color.b == expected.color.b);
    // 80 in hexadecimal is 128 of 255, about 0.502, hence the tolerance. The other channels have
    // to match exactly.
    CHECK(color.a == doctest::Approx(0.5f).epsilon(0.01));
  }
}

TEST_CASE("a button is held until its last finger has gone") {
  ControlsScreen app(
      R"({ "name": "Hold", "Widget": { "size": [200, 100] }, "Image": {}, "SimpleRepeatButton": {} })");
  SimpleRepeatButton& button = app.At("Hold").Get<SimpleRepeatButton>();
  int frames = 0;
  button.onFingerStay = button.Do([&](int) { ++frames; });
  TestFinger first{app, 1}, second{app, 2};
  const Vec2 place = TestFinger::PlaceOf(button.Owner());
  first.Press(place);
  second.Press(place + Vec2(10, 0));
  // The ids stand in the order of the presses.
  CHECK(button.fingerIds == std::vector{1, 2});
  app.Play(0.2);
  CHECK(app.At("Hold").Get<Image>().color.r == doctest::Approx(0.5f));
  first.Lift();
  CHECK(button.pressed);
  second.Lift();
  CHECK(!button.pressed);
  // 0.2 seconds at 60 frames a second make 12 frames.
  CHECK(frames >= 12);
  // Little more than one frame of 1/60 second, which leaves no time for a fade.
  app.Play(0.02);
  CHECK(app.At("Hold").Get<Image>().color.r == 1);  // at once
}

TEST_CASE("a counter runs to its number in ever smaller bumps") {
  TestApp app;
  AnimatedTextCounter& counter = app.Make<AnimatedTextCounter>();
  counter.AnimateTo(100, false);
  // The first bump, to 50, is already there after the call, before a frame has been played.
  std::string shown = counter.GetText();
  for (int frame = 0; frame < 120; ++frame) {
    const std::string before = counter.GetText();
    app.Play(1 / 60.0);
    if (counter.GetText() != before) shown += " " + counter.GetText();
  }
  // A bump goes half of the way that is left, and fractions are dropped: 50 + 25 = 75, then 87.5
  // shows as 87. The run still ends on 100 itself.
  CHECK(shown == "50 75 87 93 96 98 99 100");
  CHECK(counter.Owner().scale.x == 1);
  counter.AnimateTo(40, false);
  // Down from 100 to 40 there is no run: the number stands there without a frame played.
  CHECK(counter.GetText() == "40");
}

TEST_CASE("a tap on a word does what the first of its keys says") {
  // Declared before the app, so it is destroyed after the app that uses its folder.
  const TestModel content("{}");
  std::filesystem::create_directory(content.path / "texts");
  // The temporary stream closes at the end of this statement, so the file is complete before the
  // app starts.
  std::ofstream(content.path / "texts/en.json")
      << R"({ "rules": "Rules", "same": "Rules", "no": "No" })";
  // The delimiter json is needed because the handlers contain a bracket followed by a quote, which
  // would end a plain raw string. Keys and handlers belong together by position. The word Rules
  // stands under two keys, and the handler of the earlier one runs alone; Hello belongs to no key
  // and does nothing.
  ControlsScreen app(R"json({ "name": "Words", "Widget": { "size": [200, 60] }, "WordDiary": {},
      "Text": { "catchesTaps": true }, "ClickableWord": { "clickableWordsKeys": ["no", "rules", "same"],
        "eventHandlers": ["WordDiary.Note(no)", "WordDiary.Note(rules)", "WordDiary.Note(same)"] } })json",
      R"({ "TranslationsManager": { "languageUpdatedEvent": "events/LanguageUpdated" } })",
      {content.path});
  Manager::Get<TranslationsManager>()->UpdateCurrentLanguage(rules::LanguageId::English);
  for (const char* text : {"Hello", "Rules", "No"}) {
    app.At("Words").Get<Text>().SetText(text);
    app.Play(0.1);
    TestFinger{app}.Tap(app.At("Words"));
  }
  CHECK(app.At("Words").Get<WordDiary>().words == "rules no ");
}

TEST_CASE("a stick follows the finger as far as it reaches") {
  ControlsScreen app(
      R"({ "name": "Stick", "Widget": { "size": [200, 200] }, "Image": {}, "SimpleRepeatButton": {},
    "AnalogController": { "gaugeTransform": "Knob", "useIndicators": true, "leftIndicator": "Left",
      "rightIndicator": "Right", "upIndicator": "Up", "downIndicator": "Down" },
    "children": [ { "name": "Knob", "Widget": { "size": [20, 20] } }, { "name": "Left", "Image": {} },
      { "name": "Right", "Image": {} }, { "name": "Up", "Image": {} }, { "name": "Down", "Image": {} } ] })");
  SceneObject& stick = app.At("Stick");
  AnalogController& analog = stick.Get<AnalogController>();
  // The knob reaches 0.4 to each side of the middle at 0.5, so 1000 to the right stops at 0.9, and
  // 48 down gives 0.5 - 0.2 = 0.3, half of the reach. The rows share one stick, so a row also has
  // to put out the light of the row before.
  const struct {
    Vec2 offset, anchor;
    const char* lit;
  } cases[] = {{{1000, 0}, {0.9f, 0.5f}, "Right"}, {{0, 0}, {0.5f, 0.5f}, ""},
      {{0, -48}, {0.5f, 0.3f}, "Down"}, {{-1000, 0}, {0.1f, 0.5f}, "Left"}};
  for (const auto& expected : cases) {
    CAPTURE(expected.lit);
    analog.SetGaugePosition(expected.offset);
    CHECK(glm::distance(analog.GetStickAnchor(), expected.anchor) < 0.001f);
    for (const char* indicator : {"Left", "Right", "Up", "Down"}) {
      const bool isLit = stick.At(indicator)->Get<Image>().color.a == 0.8f;
      CHECK(isLit == (std::string(indicator) == expected.lit));
    }
  }

  UniversalAnalogInput input(analog, stick.Get<SimpleRepeatButton>());
  // The last row left the knob far to the left, but without a finger on the button the input is
  // zero.
  CHECK(input.CalculatePosition() == Vec2(0));
  TestFinger finger{app, 1};
  // 300 up is beyond the stick, which is 200 high, so the result is cut to a length of 1.
  finger.Press(TestFinger::PlaceOf(stick)).MoveTo(TestFinger::PlaceOf(stick) + Vec2(0, 300));
  CHECK(glm::distance(input.CalculatePosition(), Vec2(0, 1)) < 0.001f);
  CHECK(input.IsTouching());
  finger.Lift();
  CHECK(input.CalculatePosition() == Vec2(0));
  CHECK(input.IsInDeadZone(0.1f));
}

TEST_CASE("widgets make room for a banner that fits the screen, until banners are off") {
  const struct {
    Vec2 size;
    float dpi, height;  // in pixels
  } screens[] = {{{1080, 1920}, 420, 141.75f}, {{2048, 1536}, 264, 150.975f}, {{1280, 720}, 0, 0}};
  // Divided by dpi / 160, the height is 54 on the first screen and 91.5 on the second: 420 / 160 *
  // 54 = 141.75. A dpi of 0 gives a height of 0.
  for (const auto& expected : screens) {
    const Screen screen{.size = expected.size, .dpi = expected.dpi};
    CHECK(MoveIfBannerEnabled::GetBannerHeight(screen) == doctest::Approx(expected.height));
  }

  ControlsScreen screen(R"(
      { "name": "Low", "position": [5, -40], "Widget": { "anchors": "Top", "size": [90, 30] },
        "MoveIfBannerEnabled": {} },
      { "name": "Flat", "Widget": { "anchors": "Fill", "margins": [0, 10, 0, 20] },
        "MoveIfBannerEnabled": { "mode": "FLATTEN" } })");
  App::State<Screen>().dpi = 160;  // a tablet, on which a unit of the canvas is a pixel
  const auto low = [&] { return screen.At("Low").Get<Widget>().AnchoredPosition(); };
  const auto flat = [&] { return screen.At("Flat").Get<Widget>().Size().y; };
  // Taken before the first frame, while the widget still has its full height.
  const float height = flat();
  screen.Play(1);
  // At this dpi the banner takes 91.5 units: the first widget moves down from -40 to -131.5, the
  // second keeps its place and loses as much of its height.
  CHECK(low() == Vec2(5, -131.5f));
  CHECK(flat() == height - 91.5f);

  // A static call, which has to reach widgets that have already made room.
  MoveIfBannerEnabled::BannerDisabled();
  screen.Play(1);
  CHECK(low() == Vec2(5, -40));
  CHECK(flat() == height);
}
