#include "engine/Button.h"
#include "framework/StateMachineManager.h"
#include "game/Garden.h"
#include "net/PlayerId.h"
#include "screens/MainHubState.h"
#include "screens/PlaceholderStates.h"

TEST_CASE("the game starts anew as often as it is asked to, and counts its sessions") {
  GardenLoop garden;
  AppLoop& loop = garden.loop;
  for (int session = 1; session <= 3; ++session) {
    CAPTURE(session);
    for (int i = 0; i < 60; ++i) loop.Advance(1 / 60.0);
    CHECK(PlayerSession::GetSessionNo() == session);
    CHECK(Manager::Get<StateMachineManager>()->IsCurrentStateA<MainHubState>());
    CHECK(loop.app().logger->TakeErrors().empty());
    loop.app().Restart();
  }
}

TEST_CASE("each screen that is still to come opens above the garden, and closes again") {
  Garden garden;
  garden.app.Play(0.1);
  StateMachineManager& screens = *Manager::Get<StateMachineManager>();
  const auto placeholders = screens.GetStateInstances<PlaceholderState>();
  for (const Ref<PlaceholderState>& screen : placeholders) {
    CAPTURE(screen->Owner().name);
    screens.PushState(screen->GetType());
    garden.app.Play(0.1);
    CHECK(screens.currentState() == screen.Get());
    screen->connector()->acceptButton->Press();
    screen->CloseStateOnSystemButton();  // once more: the garden below stays open
    garden.app.Play(1);
    CHECK(screens.IsCurrentStateA<MainHubState>());
  }
}
