#include "engine/Collider.h"

#include "TestApp.h"

using Hits = std::vector<Ref<Collider>>;

static Collider& PutBox(TestApp& app, Vec3 position, Vec3 angles = {0, 0, 0}) {
  Collider& collider = app.Make<Collider>();
  collider.size = {2, 2, 0.1f};
  collider.Owner().position = position;
  collider.Owner().SetAngles(angles);
  return collider;
}

TEST_CASE("turned boxes overlap as they look from the front") {
  const struct {
    const char* what;
    Vec3 position, angles;
    bool overlaps;
  } cases[] = {
      {"the same place", {0, 0, 0}, {0, 0, 0}, true},
      {"a corner inside", {1.9f, 1.9f, 0}, {0, 0, 0}, true},
      {"edge to edge", {2, 0, 0}, {0, 0, 0}, false},
      {"a turned corner reaches 1.414 to the left", {2.4f, 0, 0}, {0, 0, 45}, true},
      {"and no farther", {2.42f, 0, 0}, {0, 0, 45}, false},
      {"beside the other's corner, though the rectangles around them meet", {2, 2, 0}, {0, 0, 45},
          false},
      {"over the other's corner", {1.65f, 1.65f, 0}, {0, 0, 45}, true},
      {"a card turning over keeps its width", {1.9f, 0, 0}, {0, 80, 0}, true},
      {"within the depth of 20", {0, 0, 10}, {0, 0, 0}, true},
      {"beyond it", {0, 0, 10.1f}, {0, 0, 0}, false},
  };
  for (const auto& [what, position, angles, overlaps] : cases) {
    CAPTURE(what);
    TestApp app;
    SceneObject& table = SceneObject::Create("Table");
    PutBox(app, position, angles).Owner().SetParent(&table);
    CHECK(Collider::Overlap({{0, 0, 0}, {2, 2, 20}, 0}).size() == overlaps);
    table.SetAngles({0, 0, 30});  // the same picture, turned as a whole
    CHECK(Collider::Overlap({{0, 0, 0}, {2, 2, 20}, 30}).size() == overlaps);
  }
}

TEST_CASE("hits come from front to back, of equal depth the older first") {
  TestApp app;
  const Ref<Collider> far = PutBox(app, {0, 0, 3}), old = PutBox(app, {0, 0, 1}),
                      young = PutBox(app, {1, 0, 1}), near = PutBox(app, {0, 0, -2});
  old->SetEnabled(false);
  const Box probe{{0, 0, 1}, {1, 1, 0.1f}};
  CHECK(Collider::Overlap(probe) == Hits{young});
  old->SetEnabled(true);
  CHECK(Collider::Overlap(probe) == Hits{old, young});
  CHECK(Collider::Sweep(probe, 1, 100) == Hits{old, young, far});
  CHECK(Collider::Sweep(probe, -1, 100) == Hits{near, old, young});
  CHECK(Collider::Ray({0.5f, 0, -100}, {0, 0, 1}, 102) == Hits{near, old, young});
  CHECK(Collider::Ray({1.5f, 0, -100}, {0, 0, 1}, 200) == Hits{young});
}
