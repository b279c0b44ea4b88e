/*
 * Lets bursts of coins fly in small time steps and follows each particle slot to the purse, then
 * checks that coins under way vanish with their purse. A burst finds its goal through the shared
 * position variable, a throw through the CanvasGroup that it is given.
 */
#include <algorithm>

#include "TestApp.h"
#include "engine/CanvasGroup.h"
#include "engine/Particles.h"
#include "engine/Scenes.h"
#include "framework/PositionVariables.h"
#include "presentation/CoinsEffect.h"

TEST_CASE("every coin of a burst ends at the purse, and none stays there") {
  TestApp app({Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)});
  const Vec3 purse(-8, 4, -5);
  App::State<Content>().Get<Vector3Variable>("positions/Coins").value = purse;
  CoinsEffect& coins = app.Make<CoinsEffect>("effects/Coins");
  for (int burst = 0; burst < 2; ++burst) {
    coins.Burst(Vec3(0));
    app.Play(0.2);
    const Particles& particles = *coins.FindBelow<Particles>(true);
    REQUIRE(particles.HasLiving());
    // 1000 stands for not yet seen: a slot that never holds a living coin keeps it and fails the
    // check of the largest value.
    std::vector<float> nearest(particles.Slots().size(), 1000);
    for (int frame = 0; frame < 120; ++frame) {
      for (size_t i = 0; i < nearest.size(); ++i) {
        const Particle& coin = particles.Slots()[i];
        if (coin.IsAlive()) nearest[i] = std::min(nearest[i], glm::distance(coin.position, purse));
      }
      app.Step(1 / 60.0);
    }
    CHECK(std::ranges::max(nearest) < 1);
    CHECK_FALSE(particles.HasLiving());
    app.Play(1);
  }
}

TEST_CASE("coins on their way are taken back when their purse leaves or is switched off") {
  TestApp app({Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)});
  const Template& effect = App::State<Content>().Get<Template>("effects/Coins");
  for (const bool leaves : {true, false}) {
    CAPTURE(leaves);
    auto& purse = SceneObject::Create("Purse").Add<CanvasGroup>();
    CoinsEffect::Throw(effect, Vec3(0), purse);
    app.Play(0.5);
    CHECK(FindInWorld<CoinsEffect>());
    // Half a second into the flight the effect is still there, so its end below comes from losing
    // the purse.
    leaves ? purse.Owner().Destroy() : purse.SetEnabled(false);
    app.Play(0.1);
    CHECK_FALSE(FindInWorld<CoinsEffect>());
  }
}
