#include "engine/Button.h"
#include "framework/PlayerId.h"
#include "game/Garden.h"
#include "hub/MainHubState.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"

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
  for (const Ref<State>& state : screens.GetStateInstances("PlaceholderState")) {
    CAPTURE(state->Owner().name);
    screens.PushState(state->GetType());
    garden.app.Play(0.1);
    CHECK(screens.currentState() == state.Get());
    const auto& popup = dynamic_cast<SolitaireState<GenericPopupStateConnector>&>(*state);
    popup.connector()->acceptButton->Press();
    dynamic_cast<IClosableUIState&>(*state).CloseStateOnSystemButton();  // the garden stays open
    garden.app.Play(1);
    CHECK(screens.IsCurrentStateA<MainHubState>());
  }
}
