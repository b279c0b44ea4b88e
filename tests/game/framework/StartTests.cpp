/*
 * Checks that the game finds its way into the garden, after each restart and after a screen that
 * fails to open.
 */
#include "framework/PlayerId.h"
#include "game/Visitor.h"
#include "hub/MainHubState.h"

TEST_CASE("the game starts anew as often as it is asked to, and counts its sessions") {
  GardenLoop garden;
  AppLoop& loop = garden.loop;
  for (int session = 1; session <= 3; ++session) {
    CAPTURE(session);
    // Sixty steps make one second, enough to reach the garden.
    for (int i = 0; i < 60; ++i) loop.Advance(1 / 60.0);
    CHECK(PlayerSession::GetSessionNo() == session);
    CHECK(TheScreens().IsCurrentStateA<MainHubState>());
    CHECK(loop.app().logger->TakeErrors().empty());
    loop.app().Restart();
  }
}

TEST_CASE("a screen that can't open in the garden's place leads back into the garden") {
  Visitor visitor;
  // A parameter of the garden's own type, which the shop can't use.
  const auto ofAnotherScreen = std::make_shared<MainHubStateParam>();
  TheScreens().SetState("ShopState", ofAnotherScreen);
  visitor.Wait();
  CHECK(visitor.app.logger->TakeErrors().size() == 1);
  CHECK(visitor.Place() == "MainHubState");
}
