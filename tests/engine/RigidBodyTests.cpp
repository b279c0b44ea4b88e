/*
 * Tests bodies and hinges on one hanging chain, which is left to settle, dragged, torn about,
 * pushed, cut loose and broken. TestChain builds it straight, then moves one pin inwards so that
 * it sags. The cases play the game for some seconds and compare the places of links with what the
 * chain's length allows.
 */
#include "engine/RigidBody.h"

#include "TestApp.h"
#include "engine/Tween.h"

namespace {

// Twenty links between two pins that are 1.5 units apart; the chain itself is 2 long.
struct TestChain : TestApp {
  TestChain() {
    first = Body({0, 0, 0}, true);
    Ref<RigidBody> before = first;
    for (int i = 0; i < 20; ++i) {
      const Ref<RigidBody> link = Body({0.1f * i, 0, 0}, false);
      // Links sit 0.1 apart and are hinged 0.05 from their centres, so neighbouring hinge points
      // coincide at the start. Link 0 hangs on the pin's centre instead.
      Hold(*link, before, {-0.05f, 0}, i == 0 ? Vec2(0) : Vec2(0.05f, 0));
      links.push_back(link);
      before = link;
    }
    last = Body({2, 0, 0}, true);
    end = Hold(*last, before, {0, 0}, {0.05f, 0});
    // Moved only after everything is hinged at rest; the 0.5 of slack makes the chain sag.
    last->Owner().position.x = 1.5f;
  }

  Ref<RigidBody> Body(Vec3 position, bool fixed) {
    SceneObject& object = SceneObject::Create("Link");
    // The object is inactive while its body is set up, so that fixed has its value before the body
    // becomes active.
    object.SetActive(false);
    object.position = position;
    RigidBody& body = object.Add<RigidBody>();
    body.fixed = fixed;
    object.SetActive(true);
    return body;
  }

  Ref<HingeJoint> Hold(RigidBody& body, Ref<RigidBody> other, Vec2 anchor, Vec2 otherAnchor) {
    HingeJoint& joint = body.Owner().Add<HingeJoint>();
    joint.connected = other;
    joint.anchor = anchor;
    joint.connectedAnchor = otherAnchor;
    return joint;
  }

  Vec2 At(int link) const { return links[link]->Owner().WorldPosition(); }

  Ref<RigidBody> first, last;
  Ref<HingeJoint> end;
  std::vector<Ref<RigidBody>> links;
};

}  // namespace

TEST_CASE("a chain hangs between its pins and follows them") {
  TestChain app;
  app.Play(4);
  CHECK(glm::distance(app.At(0), {0, 0}) < 0.06f);
  CHECK(glm::distance(app.At(19), {1.5f, 0}) < 0.06f);
  CHECK(app.At(10).x == doctest::Approx(0.75f).epsilon(0.1));
  // Two straight halves of length 1 over 0.75 would reach 0.66 down; a curve stays near that.
  CHECK(app.At(10).y < -0.4f);
  CHECK(app.At(10).y > -0.8f);

  MoveTo(app.first->Owner(), {5, 3, 0}, {1});
  MoveTo(app.last->Owner(), {6.5f, 3, 0}, {1});
  app.Play(4);
  CHECK(glm::distance(app.At(0), {5, 3}) < 0.06f);
  CHECK(app.At(10).y < 2.6f);
}

TEST_CASE("a chain that is torn away and thrown back holds together") {
  TestChain app;
  app.Play(1);
  for (const Vec2 to : {Vec2(6, -8), Vec2(0, 0)}) {
    MoveTo(app.first->Owner(), Vec3(to, 0), {0.25f});
    // The pins arrive at different times, 0.25 and 0.3 seconds, which pulls the chain unevenly.
    MoveTo(app.last->Owner(), Vec3(to + Vec2(0.1f, 0), 0), {0.3f});
    app.Play(1.5);
  }
  // Hinged neighbours are at most 0.1 apart when straight, so this leaves a tenth for stretching.
  for (int i = 1; i < 20; ++i) CHECK(glm::distance(app.At(i - 1), app.At(i)) < 0.11f);
}

TEST_CASE("a pushed chain swings, and falls where it is let go") {
  TestChain app;
  app.Play(4);
  const Vec2 before = app.At(10);
  app.links[10]->Push({1000, 0});
  app.Play(0.1);
  CHECK(app.At(10).x > before.x + 0.05f);

  app.end->SetEnabled(false);
  app.Play(4);
  // Hanging from the first pin alone, link 19 has its centre about 1.95 below it.
  CHECK(app.At(19).y < -1.8f);

  app.links[5]->Owner().Destroy();  // the joints on both sides go with it
  app.Play(1);
  CHECK(app.At(19).y < -3);
  // Link 4 still hangs on the first pin, about 0.45 below it, while links 6 to 19 fall.
  CHECK(app.At(4).y > -0.6f);
}
