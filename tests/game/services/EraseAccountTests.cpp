/*
 * Checks that erasing an account gives the player a new garden but leaves him his name. Farewell
 * sets up coins, won levels and stored progress and opens the erasing screen; Accept confirms and
 * leaves time for the server's answer.
 */
#include "engine/Preferences.h"
#include "game/Garden.h"
#include "net/NetworkManager.h"
#include "screens/StateMachineManager.h"
#include "screens/UIConnectedState.h"

namespace {

// A player who has come far, and wants to begin anew.
struct Farewell : GardenLoop {
  Farewell() {
    // These values differ from a new player's, so the cases can tell whether anything was erased.
    OwnCoins(70000);
    WinLevels(30);
    loop.app().preferences().SetInt("Story Progress", 12);
    loop.app().preferences().SetInt("Tutorial.DoneTutorialundo", 1);
    Play(1);
    TheScreens().PushState("EraseAccountState");
    Play(1);
  }

  void Accept() {
    Screen().Perform("Erase");
    Play(3);
  }
};

}  // namespace

TEST_CASE("who begins anew owns what a new player owns, and is known by his name") {
  Farewell player;
  player.loop.app().preferences().SetString("player name", "Ewa@alice");
  // The server hears of the name before the erasing, so both sides know it when the new garden
  // begins.
  Manager::Get<NetworkManager>()->SendPlayerNameNotification();
  player.Accept();

  CHECK(Manager::Get<CurrencyManager>()->coinsAmount == 3000);
  CHECK(TheLevel().levelProgress == 0);
  const Preferences& stored = player.loop.app().preferences();
  CHECK(stored.GetString("player name") == "Ewa@alice");
  CHECK_FALSE(stored.HasKey("Story Progress"));
  CHECK_FALSE(stored.HasKey("Tutorial.DoneTutorialundo"));
}

TEST_CASE("nothing looks as if it were erased while the server can't hear of it") {
  Farewell player;
  // With the login gone the request can't be carried out. The indicator shows that the game is
  // waiting, and coins and stored progress must stay as they were.
  Manager::Get<NetworkManager>()->isLogged = false;
  player.Accept();
  player.Play(1);
  CHECK(Manager::Get<NetworkManager>()->isIndicatorShown);
  CHECK(Manager::Get<CurrencyManager>()->coinsAmount == 70000);
  CHECK(player.loop.app().preferences().GetInt("Story Progress") == 12);
}
