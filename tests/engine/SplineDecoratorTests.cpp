/*
 * Checks where a SplineDecorator puts its copies, in which order and at which angle. Each case
 * writes a small template as JSON, instantiates it in a fresh app and compares the children with a
 * table.
 */
#include <vector>

#include "TestApp.h"

TEST_CASE("things lie along a curve, evenly and in turn, and may be turned along it") {
  const std::string there = "[0, 0], [20, 0], [40, 0], [60, 0]";
  const std::string andBack = there + ", [40, 0], [20, 0], [0, 0]";
  // Two rounds of three items make six things. On the open curve of length 60 they have five gaps
  // of 12, with one at each end. On the curve that returns to its start they have six gaps of 20,
  // or the last would lie on the first. A single thing lies at the start, and no rounds or no
  // items make no children.
  const struct {
    std::string spline, rest;
    std::vector<float> places, turns;
  } cases[] = {
      {there, R"("frequency": 2, "items": ["Stone", "Lamp", "Duck"])", {0, 12, 24, 36, 48, 60}},
      {andBack, R"("frequency": 2, "items": ["Stone", "Lamp", "Duck"], "lookForward": true)",
          {0, 20, 40, 60, 40, 20}, {270, 270, 270, 90, 90, 90}},
      {there, R"("frequency": 1, "items": ["Stone"])", {0}},
      {there, R"("frequency": 0, "items": ["Stone"])", {}},
      {there, R"("frequency": 3)", {}},
  };
  const std::string names[] = {"Stone", "Lamp", "Duck"};
  for (const auto& [spline, rest, places, turns] : cases) {
    CAPTURE(spline + " " + rest);
    TestApp app;
    for (const std::string& name : names) {
      app.Add("templates/" + name, R"({ "name": ")" + name + R"(" })");
    }
    app.Add(
        "templates/Path", R"({ "SplineDecorator": { "spline": [)" + spline + "], " + rest + " } }");
    const SceneObject& path = app.State<Content>().Get<Template>("Path").Instantiate();
    app.Play(0.1);
    REQUIRE(path.ChildCount() == static_cast<int>(places.size()));
    for (int i = 0; i < path.ChildCount(); ++i) {
      CHECK(path.Child(i).name == names[i % 3]);
      CHECK(path.Child(i).position.x == doctest::Approx(places[i]));
      // An empty list of turns means that the things keep an angle of 0.
      CHECK(path.Child(i).Angles().z == doctest::Approx(turns.empty() ? 0 : turns[i]));
    }
  }
}
