/*
 * Tests a scrolling list that serves any number of entries with a small number of objects. The
 * list, built from templates, tells an entry its index through OnPositionChanged; the entry
 * remembers it, and Shown turns the remembered indexes into a string while checking where the
 * entries stand. A test calls Init with the number of entries before it scrolls.
 */
#include "screens/BarrelScroll.h"

#include "TestApp.h"
#include "engine/ScrollView.h"
#include "engine/Widget.h"

namespace {

class BarrelEntry : public Component, public IBarrelChanged {
  COMPONENT(BarrelEntry, Component)

 public:
  void OnPositionChanged(int index) override { shown = index; }
  int shown = -1;
};
DESCRIBE(BarrelEntry)

// A window, 1000 high, on entries of 300 with gaps of 20.
struct BarrelList : TestApp {
  BarrelScroll& MakeList() {
    Add("templates/Entry",
        R"({ "Widget": { "anchors": "Top", "size": [100, 300] }, "BarrelEntry": {} })");
    Add("templates/List",
        R"({ "Widget": { "size": [200, 1000] }, "ScrollView": { "content": "Content" },
      "BarrelScrollVertical": { "elementTemplate": "Entry", "spacing": 20, "subtleScrollTime": 1 },
      "children": [ { "name": "Content", "Widget": { "anchors": "FillTop" } } ] })");
    return Make<BarrelScrollVertical>("List");
  }

  // Which entries are there, from top to bottom: "0 1 2". Each must stand in its place.
  std::string Shown() {
    std::string shown;
    for (const auto& entry : list.Owner().FindAllBelow<BarrelEntry>()) {
      // Entries follow each other every 300 + 20 = 320, below a first gap of 20: the top of entry
      // 0 is at -20, that of entry 2 at -660.
      CHECK(entry->Get<Widget>().OffsetMax().y == -20 - 320 * entry->shown);
      shown += (shown.empty() ? "" : " ") + std::to_string(entry->shown);
    }
    return shown;
  }

  // Bound after the TestApp base is built, so MakeList can already add templates.
  BarrelScroll& list = MakeList();
};

}  // namespace

TEST_CASE("a list of any length shows itself on a few objects") {
  // Entry 0 ends at 320: scrolled by 300 it is still there, by 330 it is gone and entry 5 has come
  // in. An offset beyond the end stops at the last five.
  const struct {
    int entries;
    float scrolled;
    std::string shown;
  } cases[] = {{0, 0, ""}, {3, 0, "0 1 2"}, {1000, 0, "0 1 2 3 4"}, {1000, 300, "0 1 2 3 4"},
      {1000, 330, "1 2 3 4 5"}, {1000, 3200, "10 11 12 13 14"},
      {1000, 999999, "995 996 997 998 999"}};

  for (const auto& expected : cases) {
    CAPTURE(expected.entries);
    CAPTURE(expected.scrolled);
    BarrelList app;
    app.list.Init(expected.entries);
    if (expected.entries > 0) app.list.SetContainerOffset(expected.scrolled);
    app.Play(0.1);
    CHECK(app.Shown() == expected.shown);
  }
}

TEST_CASE("a list goes on where it was when its window grows") {
  BarrelList app;
  app.list.Init(1000);
  app.list.SetMiddleScreen(50);
  CHECK(app.Shown() == "48 49 50 51 52");
  app.list.Get<Widget>().SetSize({200, 1600});
  app.Play(0.1);
  CHECK(app.list.Owner().FindAllBelow<BarrelEntry>().size() == 6);
}

TEST_CASE("a list that can't be moved shows that there is more above") {
  BarrelList app;
  app.list.enableScrolling = false;
  app.list.Init(1000);
  app.list.SetMiddleScreen(50);
  const float before = app.list.GetContainerOffset();
  app.list.SubtleScroll();
  app.Play(1.5);
  // One entry and its gap make 320. The move takes the second of subtleScrollTime, and 1.5 seconds
  // let it finish.
  CHECK(app.list.GetContainerOffset() == doctest::Approx(before - 320));
  CHECK(app.Shown() == "47 48 49 50 51");
}
