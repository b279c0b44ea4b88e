/*
 * Checks where widgets end up on a canvas, for different screens, anchors, parents and layouts.
 * TestCanvas loads a scene with a camera and a canvas, Put hangs JSON content on that canvas, and
 * PlaceOf turns a widget's own rectangle into canvas units for CheckRect. Several cases change the
 * screen and step once before they measure again.
 */
#include "TestApp.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/GridLayout.h"
#include "engine/ListLayout.h"
#include "engine/Scenes.h"
#include "engine/Screen.h"
#include "engine/Tween.h"

namespace {

// A game with a main camera and a canvas of 1280 x 720, whose content is made of text.
struct TestCanvas : TestApp {
  TestCanvas() {
    Add("scenes/Screen", R"({ "children": [
      { "name": "Camera", "tag": "MainCamera", "position": [0, 0, -10], "Camera": {} },
      { "name": "Canvas", "Canvas": {} } ] })");
    State<Scenes>().Load("Screen");
  }

  SceneObject& Put(const std::string& content) {
    // A new name for each part keeps one template from taking the place of another.
    const std::string name = "Part" + std::to_string(parts++);
    Add("templates/" + name, content);
    return State<Content>().Get<Template>(name).Instantiate(FindObject("Canvas"));
  }

  // The rectangle of a widget on the canvas, from its lower left corner.
  static Rect PlaceOf(const SceneObject& object) {
    const Canvas& canvas = *object.FindAbove<Canvas>();
    const Rect own = object.Get<Widget>().LocalRect();
    const auto corner = [&](float x, float y) {
      // The canvas has its origin in its middle; half its size moves the origin to the lower left
      // corner.
      return Vec2(canvas.Owner().ToLocal(object.ToWorld({x, y, 0}))) + canvas.Size() * 0.5f;
    };
    // Two opposite corners are enough as long as the widget isn't turned against the canvas.
    const Vec2 min = corner(own.x, own.y), max = corner(own.Right(), own.Top());
    return {min.x, min.y, max.x - min.x, max.y - min.y};
  }

  int parts = 0;
};

void CheckRect(Rect is, Rect wanted) {
  // Approx adds 1 to the value before it applies epsilon, so a wanted 0 still has a tolerance of
  // 0.001, and 1280 one of about 1.3.
  CHECK(is.x == doctest::Approx(wanted.x).epsilon(0.001));
  CHECK(is.y == doctest::Approx(wanted.y).epsilon(0.001));
  CHECK(is.width == doctest::Approx(wanted.width).epsilon(0.001));
  CHECK(is.height == doctest::Approx(wanted.height).epsilon(0.001));
}

}  // namespace

TEST_CASE("a widget hangs on its part of the canvas, on any screen") {
  // Without a pivot of its own, a widget takes the one that suits its anchors: at TopLeft, [24,
  // -24] leaves the top edge 24 below the canvas's, so y is 720 - 24 - 50 = 646. With the pivot in
  // the middle, half of the widget at TopRight sticks out: x is 1280 - 50 = 1230.
  const struct {
    // Margins count left, top, right, bottom: [10, 20, 30, 40] gives y 40 and a height of 720 - 60
    // = 660. Between separate anchors the size is added to their distance: from 0.25 to 0.75 that
    // is 640, and -20 makes 620, starting at 320 + 10 = 330.
    const char* content;
    Rect place;      // on 1280 x 720
    Rect widePlace;  // on 1600 x 720
  } cases[] = {
      {R"({ "Widget": { "size": [100, 50] } })", {590, 335, 100, 50}, {750, 335, 100, 50}},
      {R"({ "position": [24, -24], "Widget": { "anchors": "TopLeft", "size": [100, 50] } })",
          {24, 646, 100, 50}, {24, 646, 100, 50}},
      {R"({ "position": [-24, 24], "Widget": { "anchors": [1, 0], "size": [100, 50] } })",
          {1156, 24, 100, 50}, {1476, 24, 100, 50}},
      {R"({ "Widget": { "anchors": "TopRight", "pivot": [0.5, 0.5], "size": [100, 50] } })",
          {1230, 695, 100, 50}, {1550, 695, 100, 50}},
      {R"({ "Widget": { "anchors": "Fill", "margins": [10, 20, 30, 40] } })", {10, 40, 1240, 660},
          {10, 40, 1560, 660}},
      {R"({ "position": [0, -5], "Widget": { "anchors": "FillTop", "size": [0, 80] } })",
          {0, 635, 1280, 80}, {0, 635, 1600, 80}},
      {R"({ "Widget": { "anchors": [0.25, 0, 0.75, 1], "size": [-20, 0] } })", {330, 0, 620, 720},
          {410, 0, 780, 720}},
  };
  for (const auto& [content, place, widePlace] : cases) {
    CAPTURE(content);
    TestCanvas app;
    const SceneObject& widget = app.Put(content);
    CheckRect(app.PlaceOf(widget), place);
    App::State<Screen>().size = {1600, 720};
    // The widget is laid out anew for the wide screen within this frame.
    app.Step(0.01);
    CheckRect(app.PlaceOf(widget), widePlace);
  }
}

TEST_CASE("a canvas counts in units of its reference, whatever the pixels") {
  // With match 1 the height of the reference is kept: 1024 x 768 becomes 720 * 1024 / 768 = 960
  // wide. With match 0 the width is kept, and the height becomes 960. Without match the side is
  // chosen that lets the whole reference fit, so 1024 x 768 keeps 1280 and 2400 x 1080 keeps 720.
  const struct {
    Vec2 screen;
    const char* canvas;
    Vec2 size;
  } cases[] = {
      {{1280, 720}, R"({})", {1280, 720}},
      {{2560, 1440}, R"({})", {1280, 720}},
      {{1024, 768}, R"({ "match": 1 })", {960, 720}},
      {{1024, 768}, R"({ "match": 0 })", {1280, 960}},
      {{2400, 1080}, R"({ "match": 1 })", {1600, 720}},
      {{1024, 768}, R"({})", {1280, 960}},
      {{2400, 1080}, R"({})", {1600, 720}},
      {{1280, 720}, R"({ "mode": "Overlay", "referenceSize": [640, 360] })", {640, 360}},
  };
  for (const auto& [screen, content, size] : cases) {
    CAPTURE(content);
    TestApp app;
    // The screen has its size before the canvas is made, so no frame is needed before measuring.
    App::State<Screen>().size = screen;
    app.Add("templates/Canvas", std::string(R"({ "Canvas": )") + content + "}");
    const Canvas& canvas = app.Make<Canvas>("Canvas");
    CHECK(canvas.Size().x == doctest::Approx(size.x));
    CHECK(canvas.Size().y == doctest::Approx(size.y));
  }
}

TEST_CASE("a widget's place in the world is where the main camera shows it, drawn or not") {
  TestCanvas app;
  for (const char* mode : {"Camera", "Overlay"}) {
    app.Add("templates/Other", std::string(R"({ "Canvas": { "mode": ")") + mode + R"(" },
      "children": [ { "name": "Hidden", "active": false, "position": [-100, -50],
        "Widget": { "anchors": "TopRight", "pivot": [0.5, 0.5] } } ] })");
    // The widget is inactive and no frame has passed, so its place must be worked out on asking.
    const SceneObject& hidden = *app.Make<Canvas>("Other").Owner().At("Hidden");
    const Vec2 pixel = Camera::Main().WorldToScreen(hidden.WorldPosition());
    // The upper right corner is at 1280, 720; the position [-100, -50] leads to 1180, 670.
    CHECK(pixel.x == doctest::Approx(1180));
    CHECK(pixel.y == doctest::Approx(670));
  }
}

TEST_CASE("a widget that was moved keeps its distance to its anchors") {
  TestCanvas app;
  SceneObject& moved = app.Put(R"({ "Widget": { "anchors": "TopRight", "size": [100, 50] } })");
  Widget& widget = moved.Get<Widget>();
  // Moves the object directly, past the widget, which must still report the new distance to its
  // anchors.
  moved.position += Vec3(-30, -10, 0);
  CHECK(widget.AnchoredPosition() == Vec2(-30, -10));

  // Copied after the move and before the screen changes, so the copy must bring the moved distance
  // along.
  SceneObject& copy = moved.Instantiate(moved.Parent());
  App::State<Screen>().size = {1600, 720};
  app.Step(0.01);
  // 1600 - 30 - 100 = 1470 and 720 - 10 - 50 = 660.
  CheckRect(app.PlaceOf(moved), {1470, 660, 100, 50});
  CheckRect(app.PlaceOf(copy), {1470, 660, 100, 50});

  SceneObject& panel = app.Put(R"({ "Widget": { "size": [400, 300] } })");
  // Keeping the world place means that the distance to the anchors changes with the new parent.
  moved.SetParent(&panel, SceneObject::Placement::KeepWorld);
  CheckRect(app.PlaceOf(moved), {1470, 660, 100, 50});
  // Here the distance is kept and the place changes. The panel's upper right corner is at 1000,
  // 510, so the copy lands at 1000 - 130 = 870 and 510 - 60 = 450.
  copy.SetParent(&panel);
  CheckRect(app.PlaceOf(copy), {870, 450, 100, 50});
}

TEST_CASE("offsets, anchors and pivot may be set in code") {
  TestCanvas app;
  Widget& widget = app.Put(R"({ "Widget": { "size": [100, 50] } })").Get<Widget>();
  widget.SetAnchors({{0, 0}, {0, 0}});
  widget.SetSize({200, 80});
  // The pivot is still in the middle, so the corner lies half a size before it: 300 - 100 and 200
  // - 40.
  widget.SetAnchoredPosition({300, 200});
  CheckRect(TestCanvas::PlaceOf(widget.Owner()), {200, 160, 200, 80});

  widget.FillParent();
  CheckRect(TestCanvas::PlaceOf(widget.Owner()), {0, 0, 1280, 720});
  // The offsets run from the lower left and the upper right anchor, so negative values in the
  // second pull inwards: 1280 - 10 - 30 = 1240.
  widget.SetOffsets({10, 20}, {-30, -40});
  CheckRect(TestCanvas::PlaceOf(widget.Owner()), {10, 20, 1240, 660});
  CHECK(widget.OffsetMin() == Vec2(10, 20));
  CHECK(widget.OffsetMax() == Vec2(-30, -40));
}

TEST_CASE("a list arranges what is active, in its order, and grows with it") {
  TestCanvas app;
  SceneObject& list = app.Put(R"({ "name": "List",
    "Widget": { "anchors": "TopLeft", "size": [200, 0] },
    "ListLayout": { "spacing": 10, "padding": [5, 20, 5, 20], "align": "Stretch" },
    "children": [ { "name": "a", "Widget": { "size": [50, 30] } },
                  { "name": "b", "Widget": { "size": [50, 40] } },
                  { "name": "c", "Widget": { "size": [50, 50] } } ] })");
  // The height is 30 + 40 + 50, two gaps of 10 and 40 of padding, 180 in all. Stretch makes the
  // children 200 - 5 - 5 = 190 wide.
  CheckRect(app.PlaceOf(list), {0, 540, 200, 180});
  CheckRect(app.PlaceOf(*list.At("a")), {5, 670, 190, 30});
  CheckRect(app.PlaceOf(*list.At("c")), {5, 560, 190, 50});

  list.At("b")->SetActive(false);
  list.At("c")->SetSiblingIndex(0);
  list.At("a")->Get<Widget>().SetSize({190, 60});
  // No frame passes after the changes, so the list must be arranged when it is asked. Without b it
  // is 50 + 60 + 10 + 40 = 160 high, and c now comes first.
  CheckRect(app.PlaceOf(list), {0, 560, 200, 160});
  CheckRect(app.PlaceOf(*list.At("c")), {5, 650, 190, 50});
  CheckRect(app.PlaceOf(*list.At("a")), {5, 580, 190, 60});
}

TEST_CASE("a grid fills lines, or columns when it has a number of rows") {
  TestCanvas app;
  // This text also closes the template's outer brace, so it has to come last in both templates.
  const std::string children = R"("children": [ { "name": "a", "Widget": {} },
    { "name": "b", "Widget": {} }, { "name": "c", "Widget": {} } ] })";
  SceneObject& lines = app.Put(R"({ "Widget": { "anchors": "TopLeft", "size": [250, 0] },
    "GridLayout": { "cellSize": [100, 50], "spacing": [20, 10] }, )" +
                               children);
  // Two cells and a gap take 220 of the 250, a third would need 340. So c starts a second line,
  // and the height is 50 + 10 + 50 = 110.
  CheckRect(app.PlaceOf(lines), {0, 610, 250, 110});
  CheckRect(app.PlaceOf(*lines.At("b")), {120, 670, 100, 50});
  CheckRect(app.PlaceOf(*lines.At("c")), {0, 610, 100, 50});

  SceneObject& columns = app.Put(R"({ "Widget": { "anchors": "TopLeft", "size": [0, 110] },
    "GridLayout": { "cellSize": [100, 50], "spacing": [20, 10], "rows": 2 }, )" +
                                 children);
  // With two rows a and b fill the first column and c begins the second; the width grows to 220.
  CheckRect(app.PlaceOf(columns), {0, 610, 220, 110});
  CheckRect(app.PlaceOf(*columns.At("b")), {0, 610, 100, 50});
  CheckRect(app.PlaceOf(*columns.At("c")), {120, 670, 100, 50});
}
