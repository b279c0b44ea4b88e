/*
 * Checks what happens once a level is lost or its talon has run out: the summary of coins, the
 * price of another try, and the ways to the shop, to the garden and back. Most tests begin with a
 * LostGame, which stands on the lost screen with a chosen number of coins and no free entry, so
 * that another try has to be paid. The others lose a level of their own, or stop at the offer of
 * more cards that comes up when the talon is empty. Several act before an answer or a movement is
 * through, to see that the screens still end up in the right order.
 */
#include "game/LoseGameState.h"

#include "economy/RemoteValidationIAPManager.h"
#include "engine/Text.h"
#include "game/Game.h"
#include "game/Pile.h"
#include "game/economy/Purchases.h"
#include "library/AmountText.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "player/CreditsPanel.h"
#include "screens/StateMachineManager.h"
#include "story/SagaManager.h"

namespace {

std::string Place() { return std::string(TheScreens().currentState()->GetType().name); }

// A level that was just given up, by a player without free entries.
struct LostGame : Game {
  explicit LostGame(int coins) : Game({.board = "8C, 7D", .talon = "2C 6H"}) {
    // The entries are taken off the player's account as a negative change, and the running level's
    // own number is cleared as well, so that neither can pay the next try.
    Manager::Get<PlayerDataManager>()->SaveFreeEntries(-manager().freeEntries);
    manager().freeEntries = 0;
    OwnCoins(coins);
    manager().GameOver();
    // The lost screen comes up only after the level has been cleared away, so the test waits for
    // it, and then a second more until it can be used.
    WaitUntil([] { return Place() == "LoseGameState"; });
    Wait(1);
  }
  // The balance as the client shows it, which may differ from the server's until an answer has
  // come.
  int coins() const { return Manager::Get<CurrencyManager>()->coinsAmount; }
};

}  // namespace

TEST_CASE("the wind that ends a level sweeps over a long talon as fast as over a short one") {
  std::string talon = "2C";
  // Makes 91 cards besides the opening 6H. If the wind took a fixed time for each of them, the
  // pile would still lie untouched after 1.6 seconds.
  for (int i = 0; i < 90; ++i) talon += " 2C";
  Game game({.board = "8C, 7D", .talon = talon + " 6H"});
  game.Wait(1);
  const BoardCard& last = *game.manager().pile()->pilledCards.back();
  const Vec3 place = last.Owner().WorldPosition();
  game.manager().GameOver();
  game.Wait(1.6);
  CHECK(last.Owner().WorldPosition() != place);
}

TEST_CASE("a lost level tells what its cards have paid") {
  Game game({.board = "8C, 7D", .talon = "2C 6H"});
  const int before = Manager::Get<CurrencyManager>()->coinsAmount;
  game.Tap("7D").Wait(1);
  game.manager().GameOver();
  game.WaitFor<LoseGameState>().Wait(1);
  const int paid = Manager::Get<CurrencyManager>()->coinsAmount - before;
  // Rules out that the texts below agree merely because nothing was paid.
  CHECK(paid > 0);
  SceneObject& layout =
      *dynamic_cast<UILayoutState&>(*TheScreens().currentState()).instantiatedTemplate;
  // The cards are the only source of coins in this lost level, so their part and the sum show the
  // same amount.
  for (const char* amount : {"Panel/Parts/Cards/Amount", "Panel/Sum/Amount"}) {
    CAPTURE(amount);
    CHECK(layout.At(amount)->Get<Text>().GetText() == AmountText(paid));
  }
}

TEST_CASE("another try has its price, and begins at the same table") {
  LostGame game(5000);
  game.Press("Again").Wait(4);
  CHECK(Place() == "MinigameState");
  CHECK(game.coins() < 5000);
  CHECK(game.Pile() == "6H");
}

TEST_CASE("free levels that are booked while a lost level is open pay another try") {
  LostGame game(5000);
  // The button is looked up once and kept, so the checks below see whether the open screen itself
  // changes from price to free.
  SceneObject& again = *FindObject("LoseGame")->At("Panel/Again");
  CHECK(again.At("Price")->IsActive());
  Manager::Get<RemoteValidationIAPManager>()->Buy("pack.party", "party", 32000, {}, {});
  game.Wait(1);
  EndPurchase(game.app, "Pay");
  game.Wait(1);
  CHECK(again.At("Free")->IsActive());
  CHECK_FALSE(again.At("Price")->IsActive());
}

TEST_CASE("who gives up before the cards have come has lost, and isn't left with a table") {
  Visitor player;
  player.Press("Below/PlayButton").Tap("Panel/Start Game");
  while (player.Place() != "MinigameState") player.Wait(0.02);
  // The loop steps by 0.02 seconds, so the level is given up almost as soon as its screen opens,
  // before the deal is through.
  TheLevel().GameOver();
  player.Wait(8);
  CHECK(player.Place() == "LoseGameState");
}

TEST_CASE("a free level that still waits to be collected pays another try, and is gone then") {
  LostGame game(5000);
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  Present present = currency.KeepBack({{1, currency.GetDailyDealReward("ENTRIES")}});
  // The entry is booked, while its present is still held back from the player.
  Manager::Get<PlayerDataManager>()->SaveFreeEntries(1);
  game.Press("Again").Wait(4);
  // Unchanged coins show that the waiting entry has paid.
  CHECK(game.coins() == 5000);
  currency.HandOver(present);
  game.Wait(1);
  // Handing the present over afterwards must not bring the used entry back.
  CHECK(game.manager().freeEntries == 0);
}

TEST_CASE("another try of an old level costs what that costs, however far the player is") {
  Visitor player;
  TakePresents(player.server);
  EndOffers(player.server);
  WinLevels(12);
  Manager::Get<PlayerDataManager>()->SaveFreeEntries(-TheLevel().freeEntries);
  player.Wait();
  Manager::Get<SagaManager>()->SetSagaWithDevSettings(2);
  const LevelsModule& levels = *ModelManager::GetModule<LevelsModule>();
  // Enough for exactly two entries at the old level's tier, one for the start and one for the
  // second try. A higher price for the second would leave the player short.
  OwnCoins(2 * levels.GetEntryCostAmountAtTier(2));
  player.Press("Below/PlayButton").Press("Panel/Start Game").Wait(9);
  TheLevel().GameOver();
  player.Wait(8).Press("Panel/Again").Wait(4);
  CHECK(player.Place() == "MinigameState");
}

TEST_CASE("who is refused another try hears why, and may go home") {
  LostGame game(0);
  Manager::Get<CurrencyManager>()->SetCurrency(5000);  // the server knows better
  game.Press("Again").Wait(2);
  CHECK(Place() == "GenericPopupState");
  // The refusal also corrects the balance shown, from 5000 down to 0.
  CHECK(game.coins() == 0);
  game.Press("Close").Wait(1);
  CHECK(Place() == "LoseGameState");
  game.Press("Garden").Wait(6);
  CHECK(Place() == "MainHubState");
}

TEST_CASE("who can't pay another try finds the shop, and back to the lost level") {
  LostGame game(0);
  // Here the client's own balance is 0 as well, so the popup offers the way to the shop instead of
  // reporting a refusal.
  game.Press("Again").Wait(1);
  CHECK(Place() == "GenericPopupState");
  game.Press("Accept").Wait(1);
  CHECK(Place() == "ShopState");
  // Closes the shop as the system's back button would. The cast throws if the current screen can't
  // be closed that way.
  dynamic_cast<IClosableUIState&>(*TheScreens().currentState()).CloseStateOnSystemButton();
  game.Wait(2);
  CHECK(Place() == "LoseGameState");
  // Popup and shop have both been open over the lost level, and neither may leave its input
  // locked.
  CHECK(game.manager().inputBlock() == BlockInputType::None);
}

TEST_CASE("the next try begins, even if a hasty player has opened the shop by then") {
  LostGame game(5000);
  game.Press("Again");
  // Opened right after the press, with no time in between, so the shop comes up while the new try
  // is being prepared.
  FindInWorld<CreditsPanel>()->OpenShop();
  game.Wait(4);
  CHECK(Place() == "MinigameState");
  // The lost screen has to be gone altogether, not just covered by the level.
  CHECK(!TheScreens().IsStateInStack("LoseGameState"));
}

TEST_CASE("who still taps on the talon when it is empty buys no cards by that") {
  Game game({.board = "8C under 7D, 9S", .talon = "KD 2H"});
  OwnBoosters("ADDITIONAL_CARDS", 1);
  // The 2H opens the pile, so this draws the KD, the only card left, and empties the talon.
  game.Draw();
  const Ref offer = FindObject("Minigame")->At("LosePanel");
  while (!offer->IsActive()) game.Wait(0.1);
  // A press 0.2 seconds after the panel has come up is still taken for a tap on the talon and must
  // do nothing; the same press a second later accepts the offer.
  game.Wait(0.2).Press("Cards").Wait(1);
  CHECK(offer->IsActive());
  game.Press("Cards").Wait(1);
  CHECK_FALSE(offer->IsActive());
}

TEST_CASE("the offer of more cards gives way to the words of a tool") {
  Game game({.board = "8C under 7D, 9S", .talon = "KD"});
  OwnBoosters("SCISSORS", 1);
  const Ref offer = FindObject("Minigame")->At("LosePanel");
  // The single KD opens the pile, so the talon is empty from the beginning and the offer appears
  // without a draw.
  game.Wait(2);
  CHECK(offer->IsActive());
  game.Press("Scissors").Wait(1);
  CHECK_FALSE(offer->IsActive());
  game.Press("Scissors").Wait(1);  // he has thought better of it
  CHECK(offer->IsActive());
}
