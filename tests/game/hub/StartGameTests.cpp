/*
 * Plays the screen in front of a level as a player would: it presses buttons, lets game time pass,
 * and then looks at the current screen, the coins and the free entries. An Entrant sets the
 * balance first and opens that screen last, so a test begins at the choice to start, to shop or to
 * leave. Some tests make the coins shown differ from those the server has booked, or stop the
 * server for a while, to see that the server has the last word and that no screen is left hanging.
 */
#include "hub/StartGameState.h"

#include "economy/RemoteValidationIAPManager.h"
#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Picture.h"
#include "engine/Text.h"
#include "game/economy/Purchases.h"
#include "hub/MainHubState.h"
#include "player/CreditsPanel.h"
#include "screens/CanvasManager.h"

namespace {

// A player in front of a level.
struct Entrant : Visitor {
  Entrant(int coins, int freeEntries, int levelsWon = 0) {
    OwnCoins(coins);
    WinLevels(levelsWon);
    // The call takes a change, not a total, so the present number is subtracted: with 3 entries
    // there and 1 wanted, it gets -2.
    Manager::Get<PlayerDataManager>()->SaveFreeEntries(freeEntries - TheLevel().freeEntries);
    Wait();
    Press("Below/PlayButton");
  }

  static int FreeEntries() { return TheLevel().freeEntries; }
  static int Cost() {
    // The price is read from the screen's own state, so the tests hold no amount that would break
    // when prices change.
    return TheScreens().GetStateInstance<StartGameState>()->connector()->levelCost;
  }
  static SceneObject& CoinCounter() { return FindInWorld<CreditsPanel>()->Owner(); }
};

}  // namespace

TEST_CASE("a level is paid with a free entry first, then with coins") {
  Entrant player(3000, 1, 4);
  // Without a price above zero, the unchanged 3000 coins below would prove nothing.
  CHECK(player.Cost() > 0);
  player.Press("Panel/Start Game").Wait(4);
  CHECK(player.Place() == "MinigameState");
  CHECK(Coins() == 3000);
  CHECK(player.FreeEntries() == 0);
  CHECK(TheLevel().levelNumber == 5);
  const Canvas& canvas = Manager::Get<CanvasManager>()->backgroundCanvas();
  CHECK(canvas.FindBelow<Image>()->picture->name == "scenes/level_evening");  // as the server says
}

TEST_CASE("the last coins are enough for a level") {
  Entrant player(100, 0);
  // The price is known only once the screen is open, so the balance is set again here, to exactly
  // that amount.
  OwnCoins(player.Cost());
  player.Press("Panel/Start Game").Wait(4);
  CHECK(player.Place() == "MinigameState");
  CHECK(Coins() == 0);
}

TEST_CASE("who can't pay is led to the shop, and pays nothing") {
  Entrant player(10, 0);
  // With 10 the player looks too poor from the start; with 5000 only the server can refuse. Both
  // rounds must end alike, with 10 coins left.
  for (const int shown : {10, 5000}) {  // the server knows better
    CAPTURE(shown);
    Manager::Get<CurrencyManager>()->SetCurrency(shown);
    player.Press("Panel/Start Game").Wait(2);
    CHECK(player.Place() == "GenericPopupState");
    player.Press("Panel/Close").Wait();
    CHECK(player.Place() == "MainHubState");
    CHECK(Coins() == 10);
    // Opens the start screen again for the next round.
    player.Press("Below/PlayButton");
    CHECK(player.Place() == "StartGameState");
  }
}

TEST_CASE("a player who wants to play while the server is away plays when it is back") {
  Entrant player(3000, 1);
  player.server.Stop();
  player.Press("Panel/Start Game").Wait(2);
  CHECK(player.Place() == "StartGameState");
  player.server.Start();
  // Start isn't pressed a second time: the first press has to carry through once the server runs
  // again.
  player.Wait(15);
  CHECK(player.Place() == "MinigameState");
}

TEST_CASE("who opens the shop while the server still thinks finds back into the garden") {
  Entrant player(10, 0);
  Manager::Get<CurrencyManager>()->SetCurrency(5000);  // the server knows better
  player.server.Stop();
  player.Press("Panel/Start Game");
  // No time passes between the press and the shop, so the answer to the start is still open when
  // the shop covers the screen.
  player.CoinCounter().Get<CreditsPanel>().OpenShop();
  player.Wait();
  REQUIRE(player.Place() == "ShopState");
  player.server.Start();
  player.Wait(15);
  REQUIRE(player.Place() == "GenericPopupState");
  player.Press("Panel/Close");
  CHECK(player.Place() == "MainHubState");
}

TEST_CASE("free levels from the shop count before the next level") {
  Entrant player(3000, 0);
  player.CoinCounter().Get<CreditsPanel>().OpenShop();
  player.Wait();
  REQUIRE(player.Place() == "ShopState");
  // The entries change while the shop lies over the start screen, so its label has to be renewed
  // on the way back.
  Manager::Get<PlayerDataManager>()->SaveFreeEntries(2);
  player.Press("Close");
  REQUIRE(player.Place() == "StartGameState");
  CHECK(player.At("Panel/Free Entries/Cost").Get<Text>().GetText() == "2 x free");
  CHECK(player.At("Panel/Free Entries").IsActive());
}

TEST_CASE("free levels that are booked while the player waits before a level are shown at once") {
  Entrant player(3000, 0);
  Manager::Get<RemoteValidationIAPManager>()->Buy("pack.party", "party", 32000, {}, {});
  player.Wait();
  EndPurchase(player.app, "Pay");
  player.Wait();
  // The screen has not changed during the purchase, so the panels must switch without being opened
  // anew.
  REQUIRE(player.Place() == "StartGameState");
  CHECK(player.At("Panel/Free Entries").IsActive());
  CHECK_FALSE(player.At("Panel/Paid Entries").IsActive());
}

TEST_CASE("the garden gets its coin counter back") {
  Entrant player(3000, 1);
  // The counter is looked up in the whole world, then its parent is checked: it has to hang below
  // whichever layout is current, before and after the close.
  CHECK(player.CoinCounter().IsBelow(player.Layout()));
  player.Press("Panel/Close");
  CHECK(player.Place() == "MainHubState");
  CHECK(player.CoinCounter().IsBelow(player.Layout()));
}
