/*
 * Hands the game two compensations while the settings are open, and follows the purse until both
 * are gone. Each is taken off what the purse shows until its popup is answered, so the amounts
 * rise only then.
 */
#include "economy/CompensationState.h"

#include "engine/Button.h"
#include "game/Garden.h"
#include "game/LoadLevelState.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"

TEST_CASE(
    "two compensations that come during a level wait for the garden, and both are collected") {
  Garden garden;
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  const int coins = currency.coinsAmount, stars = currency.starsAmount = 9;
  TheScreens().PopStatesUntil("MainHubState");
  TheScreens().SetState("SettingsState");
  garden.app.Play(0.5);

  messages::CompensationNotification compensation;
  compensation.set_coins(300);
  compensation.set_keys(5);
  for (int i = 0; i < 2; ++i) {
    currency.SetCurrency(coins + 300 * (i + 1));  // as the server has booked it
    currency.ShowCompensation(compensation);
  }
  CHECK(currency.coinsAmount == coins);
  // No stars were booked here, so taking off 5 twice leaves 9 - 10 = -1.
  CHECK(currency.starsAmount == stars - 10);
  garden.app.Play(1);
  CHECK(!TheScreens().IsStateInStack("CompensationState"));

  TheScreens().SetState("MainHubState");
  for (const char* button : {"Claim", "CloseWindow"}) {
    garden.app.Play(3);
    REQUIRE(TheScreens().IsCurrentStateA<CompensationState>());
    // The reference is taken before the first press, so the hasty second one reaches the same
    // popup and not the next.
    const auto& onTop = dynamic_cast<CompensationState&>(*TheScreens().currentState());
    const auto& buttons = onTop.connector()->clicks;
    buttons.at(button).at(0)->Press();
    buttons.at("Claim").at(0)->Press();  // in a hurry
    // The server's word comes while they fly.
    if (button == std::string("Claim")) currency.SetStars(stars);
  }
  garden.app.Play(3);
  CHECK(currency.coinsAmount == coins + 600);
  // The server's word sets 9 again, less the 5 still held back for the second popup: 4 remain.
  CHECK(currency.starsAmount == stars - 5);  // closed, it gives coins alone
  CHECK(TheScreens().currentState()->GetType().name == "MainHubState");
}
