/*
 * Checks the loading screen that covers a change of place. Open lets the garden run for a second,
 * sets LoadLevelState with one of several start parameters and plays another tenth, and the cases
 * then advance the game's time and read the name of the current screen.
 */
#include "game/Garden.h"
#include "game/LoadLevelStartParameters.h"
#include "game/LoadLevelState.h"
#include "screens/StateMachineManager.h"

namespace {

void Open(Garden& garden, const std::shared_ptr<LoadLevelStateStartParameter>& parameter) {
  garden.app.Play(1);
  TheScreens().SetState<LoadLevelState>(parameter);
  garden.app.Play(0.1);
}

std::string CurrentScreen() { return std::string(TheScreens().currentState()->GetType().name); }

}  // namespace

TEST_CASE("what the hedge hides is done when it has closed, and the next screen follows") {
  Garden garden;
  int calls = 0;
  const Action count = TheScreens().Do([&] { ++calls; });
  Open(garden, std::make_shared<LoadLevelOnlyStateStartParameter>("MainHubState", count, nullptr));
  // Counted from the request, with the 0.1 s played in Open, the action has not run at 1.4 s, has
  // run once by 1.55 s, and the next screen is there by 1.85 s.
  garden.app.Play(1.3);
  CHECK(calls == 0);
  CHECK(CurrentScreen() == "LoadLevelState");
  garden.app.Play(0.15);
  CHECK(calls == 1);
  CHECK(CurrentScreen() == "LoadLevelState");
  garden.app.Play(0.3);
  CHECK(calls == 1);
  CHECK(CurrentScreen() == "MainHubState");
}

TEST_CASE("a screen opens when what it waits for is really there") {
  Garden garden;
  bool isHere = false;
  Open(garden, std::make_shared<LoadLevelCustomStartParameter>(
                   Action(), [&] { return isHere; },
                   TheScreens().Do([&] { TheScreens().SetState("MainHubState"); })));
  // Ten seconds without an answer must not end the wait; the condition is asked again later, and
  // the last action then opens the hub.
  garden.app.Play(10);
  CHECK(CurrentScreen() == "LoadLevelState");
  isHere = true;
  garden.app.Play(0.1);
  CHECK(CurrentScreen() == "MainHubState");
}

TEST_CASE("a scene that can't be loaded leads back to the garden") {
  Garden garden;
  Open(garden, std::make_shared<LoadLevelDefaultStartParameter>("Atlantis", "MinigameState"));
  garden.app.Play(2);
  CHECK(garden.app.logger->TakeErrors().size() == 1);
  CHECK(CurrentScreen() == "GenericPopupState");
}
