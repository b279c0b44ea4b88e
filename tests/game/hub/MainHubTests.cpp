/*
 * Presses the garden's play button with different numbers of levels won. Past the last playable
 * level a popup must open, and otherwise the start of a level.
 */
#include "hub/MainHubState.h"

#include "engine/Button.h"
#include "game/Garden.h"
#include "game/MinigameManager.h"
#include "hub/StartGameState.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"

TEST_CASE("who has won every level is told so, as often as he asks") {
  Garden garden({{"model/levelsInfo.json",
      R"({ "level.order.number.1": "tut0_noCheater", "level.order.number.2": "to_be_drawn" })"}});
  garden.app.Play(0.1);
  const Ref<Button> play = TheScreens().GetStateInstance<MainHubState>()->connector()->playButton;

  // One win already leads to "to_be_drawn". The repeated 1 asks again, and 2 lies behind the end
  // of the list.
  for (const int levelsWon : {1, 1, 2}) {
    TheLevel().levelProgress = levelsWon;
    play->Press();
    garden.app.Play(0.5);
    REQUIRE(TheScreens().IsCurrentStateA<GenericPopupState>());
    TheScreens().GetStateInstance<GenericPopupState>()->connector()->acceptButton->Press();
    garden.app.Play(1);
    REQUIRE(TheScreens().IsCurrentStateA<MainHubState>());
  }

  TheLevel().levelProgress = 0;
  play->Press();
  garden.app.Play(0.1);
  CHECK(TheScreens().IsCurrentStateA<StartGameState>());
}
