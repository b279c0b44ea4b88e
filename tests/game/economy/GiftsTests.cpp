/*
 * Plays through the gifts of the garden, which are the watering can, the present of the day, the
 * wheel and what the server sends, and checks that each one is paid once. A gift is booked by the
 * server first and shown in the purse only when it is collected, so many tests interrupt the time
 * between: with a stopped server, another screen or a restart. CheckThatServerAgrees then lets the
 * server's record replace what the game shows, and a difference between the two comes to light.
 */
#include <cmath>

#include "economy/DailyDealManager.h"
#include "economy/WheelManager.h"
#include "economy/WheelOfFortuneSpinner.h"
#include "economy/WheelOfFortuneState.h"
#include "engine/Button.h"
#include "game/economy/Purchases.h"
#include "library/AmountText.h"
#include "server/Console.h"
#include "server/subjects/Balances.h"

namespace {

// A snapshot of what is compared between game and server. Stars aren't part of it, so tests that
// give keys look at them separately.
struct Belongings {
  int coins, freeEntries;
  std::map<std::string, int> boosters;

  static Belongings Now() {
    return {Manager::Get<CurrencyManager>()->coinsAmount, TheLevel().freeEntries,
        Manager::Get<BoosterManager>()->playerBoosters};
  }
  bool operator==(const Belongings&) const = default;
};

// What the game shows is what the server has booked: a new line brings the server's record.
void CheckThatServerAgrees(Visitor& visitor) {
  // The snapshot must be taken before the line is cut, since the record that comes with the new
  // one overwrites these values. The long wait gives the game time to connect again.
  const Belongings shown = Belongings::Now();
  visitor.server.Stop();
  visitor.Wait(2);
  visitor.server.Start();
  Manager::Get<CurrencyManager>()->AddCurrency(0);
  visitor.Wait(70);
  CHECK((Belongings::Now() == shown));
}

}  // namespace

// A new player has 3000 coins and watering pays 500, so 3500 after two quick taps means that only
// one counted. Half a second later the label already counts down from four hours. A press during
// that time leads to a popup and pays nothing.
TEST_CASE("watering pays, and the soil needs time to dry") {
  Visitor visitor;
  const std::string button = "Left/WateringButton/Disc";
  CHECK(Label(visitor, button + "/Tag/Label") == "Free coins");
  visitor.Tap(button).Tap(button).Wait(0.5);  // an impatient finger
  CHECK(Label(visitor, button + "/Tag/Label") == "03:59:59");
  visitor.Wait(3);
  CHECK(visitor.Place() == "MainHubState");
  CHECK(Belongings::Now().coins == 3500);

  visitor.Press(button);
  CHECK(visitor.Place() == "GenericPopupState");
  visitor.Press("Panel/Buttons/Accept");
  CHECK(visitor.Place() == "MainHubState");
  CheckThatServerAgrees(visitor);
}

TEST_CASE("who waters and leaves the garden before the server has answered is paid, too") {
  Visitor visitor;
  // The server stops before the press, so no answer can come while the garden is still there. The
  // coins must not depend on the screen that asked for them.
  visitor.server.Stop();
  visitor.Press("Left/WateringButton/Disc");
  TheScreens().SetState("ShopState");
  visitor.Wait();
  visitor.server.Start();
  visitor.Wait(30);
  CHECK(Coins() == 3500);
}

// The order of the fingers decides: with the can first, the coins come and no level opens; with
// the play button first, the level's screen opens and the coins stay at 3000.
TEST_CASE("of two buttons in the garden that are pressed at once, the first one counts") {
  const std::string water = "Left/WateringButton/Disc", play = "Below/PlayButton";
  const struct {
    std::string first, second, place;
    int coins;
  } cases[] = {{water, play, "MainHubState", 3500}, {play, water, "StartGameState", 3000}};
  for (const auto& [first, second, place, coins] : cases) {
    Visitor visitor;
    TestFinger fingers[] = {{visitor.app, 0}, {visitor.app, 1}};
    fingers[0].Press(TestFinger::PlaceOf(visitor.At(first)));
    fingers[1].Press(TestFinger::PlaceOf(visitor.At(second)));
    // The releases are pushed straight into the input, with no frame in between. Both buttons thus
    // get their click in the same frame, while both are still there to be pressed.
    for (const TestFinger& finger : fingers) {  // in one frame
      App::State<Input>().Push({.kind = InputEvent::Kind::Release,
          .pointer = finger.number,
          .position = finger.position});
    }
    visitor.Wait(3);
    CHECK(visitor.Place() == place);
    CHECK(Coins() == coins);
  }
}

TEST_CASE("who is paid for something else while the can still pours has both") {
  Visitor visitor;
  visitor.Press("Left/WateringButton/Disc");
  // The record arrives while the 500 coins are still on their way. Taking it over must neither
  // lose them nor add them twice: 3000 + 500 + 2000 = 5500.
  visitor.server.server().LetHappen(1, [](Turn& turn) {
    AddCoins(turn.player, 2000);
    turn.Push(PlayerRecord(turn.player));
  });
  visitor.Wait(3);
  CHECK(Coins() == 5500);
}

TEST_CASE("whichever card is picked, it holds the present of the day") {
  for (const std::string card : {"1", "3"}) {
    Visitor visitor;
    Manager::Get<DailyDealManager>()->GetDailyDealData();
    visitor.Wait(1);
    CHECK(visitor.Place() == "DailyDealState");
    // The first press comes too early, so the card is pressed again after the shuffle. The tap on
    // the second card follows at once and must not bring another present.
    visitor.Press("Panel/Cards/" + card);  // they are still being shuffled
    visitor.Wait(2).Press("Panel/Cards/" + card).Tap("Panel/Cards/2");
    // The reward is read from the first entry whichever card was picked: the choice on the screen
    // doesn't change what is won.
    const RewardWrapper won = Manager::Get<DailyDealManager>()->cards[0].rewards[0];
    CHECK(Label(visitor, "Panel/Cards/" + card + "/Body/Front/Reward 1/Counter") ==
          "+" + AmountText(won.amount));
    visitor.Wait(6);
    CHECK(visitor.Place() == "MainHubState");
    CheckThatServerAgrees(visitor);

    Manager::Get<DailyDealManager>()->GetDailyDealData();  // there is one a day
    visitor.Wait(1);
    CHECK(visitor.Place() == "MainHubState");
  }
}

TEST_CASE("who hasn't collected his present yet doesn't see it in his purse") {
  Visitor visitor;
  Manager::Get<DailyDealManager>()->GetDailyDealData();
  visitor.Wait(1);
  // The present is booked but not collected. The server's record must not let it slip into the
  // purse, so the amounts have to be the same before and after.
  CheckThatServerAgrees(visitor);

  // The next day begins before he does.
  visitor.server.server().LetHappen(1, [](Turn& turn) { turn.player.clear_lastdailydeal(); });
  // With the day cleared, the server gives a present again although the first was never picked.
  // After one card is turned, game and server must still agree.
  Manager::Get<DailyDealManager>()->GetDailyDealData();
  visitor.Wait(1).Press("Panel/Cards/1").Wait(8);
  CHECK(visitor.Place() == "MainHubState");
  CheckThatServerAgrees(visitor);
}

TEST_CASE("a gift that came just before the game ended comes again, and is in the purse once") {
  // GardenLoop is used because only it can restart the game with what it has saved, while the
  // server runs on.
  GardenLoop garden;
  garden.Play(1);
  const int undos = Manager::Get<BoosterManager>()->GetBoosterCount("UNDO");
  double clockAhead = 0;
  RunCommand(garden.server.server(), clockAhead,
      R"(gift 1 {"coins": 300, "boosters": [{"boosterId": "UNDO", "cnt": 2}]})");
  garden.Play(1);
  // The gift has arrived but nobody has claimed it. After the restart it must be held back again,
  // which is why the coins are still 3000 before the claim and 3300 after it.
  garden.Restart();
  garden.Play(2);
  CHECK(Coins() == 3000);
  REQUIRE(garden.Place() == "CompensationState");
  garden.Screen().Perform("Claim");
  garden.Play(3);
  CHECK(Coins() == 3300);
  CHECK(Manager::Get<BoosterManager>()->GetBoosterCount("UNDO") == undos + 2);
}

TEST_CASE("a present that comes while a level begins waits for the next garden") {
  Visitor visitor;
  visitor.Press("Below/PlayButton");
  REQUIRE(visitor.Place() == "StartGameState");
  // The present is asked for while the level's start screen is open. It may neither cover that
  // screen nor get lost, and opens when the garden is next entered.
  Manager::Get<DailyDealManager>()->GetDailyDealData();
  visitor.Wait(1).Press("Panel/Start Game").Wait(9);
  CHECK(visitor.Place() == "MinigameState");
  TheScreens().SetState("MainHubState");
  visitor.Wait(2);
  CHECK(visitor.Place() == "DailyDealState");
}

TEST_CASE("the wheel comes to rest on the part that was drawn") {
  Visitor visitor;
  visitor.Open(
      "WheelOfFortuneState", TheScreens().GetStateInstance<WheelOfFortuneState>()->Sample());
  WheelOfFortuneSpinner& spinner = visitor.At("Free/Spinner").Get<WheelOfFortuneSpinner>();
  // A full turn holds eight parts of 45 degrees, so 24 spins bring each part together with each of
  // the three delays: 0, 0.7 and 1.4 seconds.
  for (int spin = 0; spin < 24; ++spin) {
    const int part = spin % WheelManager::numberOfWheelParts;
    CAPTURE(part);
    bool hasStopped = false;
    spinner.StartSpin(spinner.Do([&] { hasStopped = true; }));
    visitor.Wait(0.7 * (spin % 3));  // the server may take a moment
    // The wheel already turns when it learns its part, so it has to find the right place to stop
    // from any angle.
    spinner.OnRewardSelected(part);
    visitor.Wait(16);
    CHECK(hasStopped);
    // Adding 22.5 moves the middle of a part away from the border between two, and 360 keeps the
    // value positive for fmod. At an angle of 90 this gives 22.5, part 0; at 45 it gives 67.5,
    // part 1.
    const float turned = std::fmod(90 - spinner.Owner().Angles().z + 360 + 22.5f, 360.0f);
    CHECK(static_cast<int>(turned / 45) == part);
    spinner.ResetSpinner();
    visitor.Wait(0.1);
  }
}

namespace {

// The free wheel, as soon as it has opened over the garden.
struct Gambler : Visitor {
  explicit Gambler(const Texts& texts = {}) : Visitor(texts) {
    // The wheel comes only after enough levels, and only when the garden opens anew, hence the way
    // through the shop. The constructor ends the test if the wheel isn't there, so the tests below
    // can press its buttons at once.
    WinLevels(5);
    Open("ShopState").Press("Close");
    TheScreens().SetState("MainHubState");    // the garden opens anew
    Wait(1).Tap("Below/PlayButton").Wait(3);  // too late: the wheel's icon has shaken
    REQUIRE(Place() == "WheelOfFortuneState");
  }
};

}  // namespace

TEST_CASE("who leaves the wheel while it turns has what it would have brought") {
  Gambler visitor;
  const Belongings before = Belongings::Now();
  visitor.Press("Side/Spin").Press("Close").Wait(1);
  CHECK(visitor.Place() == "MainHubState");
  // Which reward is drawn isn't known, so the test asks only that something has changed, and then
  // that the server has booked the same.
  CHECK(!(Belongings::Now() == before));
  CheckThatServerAgrees(visitor);
}

TEST_CASE("who taps twice on the wheel while the line is slow finds one wheel") {
  Gambler visitor;
  visitor.Press("Close").Wait(1);
  visitor.server.Stop();
  // Both taps happen before the server can answer either. If each opened a wheel, closing one
  // would uncover the other instead of the garden.
  visitor.Tap("Left/WheelIcon").Tap("Left/WheelIcon");
  visitor.server.Start();
  visitor.Wait(30);
  REQUIRE(visitor.Place() == "WheelOfFortuneState");
  visitor.Press("Close").Wait(2);
  CHECK(visitor.Place() == "MainHubState");
}

TEST_CASE("a free wheel comes next, also when the line is slow") {
  Visitor visitor;
  WinLevels(5);
  visitor.Open("ShopState").Press("Close");
  TheScreens().SetState("MainHubState");
  visitor.Wait(0.1);
  while (!TheWheel().hasOpened) visitor.Wait(1 / 60.0);
  // The loop above ends in the very frame in which the wheel has opened. From then on the tap on
  // the play button must not start a level, even though the wheel can't appear until the server is
  // back.
  visitor.server.Stop();
  visitor.Tap("Below/PlayButton");
  visitor.server.Start();
  visitor.Wait(30);
  CHECK(visitor.Place() == "WheelOfFortuneState");
}

TEST_CASE("without a wheel of gold the free one closes by itself, and sells nothing") {
  Gambler visitor(ServerThat([](nlohmann::json& settings) { settings["wheel"]["paid"].clear(); }));
  visitor.Press("Side/Spin").Wait(30);
  CHECK(visitor.Place() == "MainHubState");
}

TEST_CASE("a free wheel opens by itself, and one of gold follows") {
  Gambler visitor(ServerThat([](nlohmann::json& settings) {
    // This weight outweighs the others so far that the third part is practically certain, which
    // lets the test count on 8,000 coins.
    settings["wheel"]["paid"][2]["weight"] = 100'000'000;  // 8,000 coins
  }));
  visitor.Press("Side/Spin").Wait(25);
  CHECK(visitor.At("Paid").IsActive());
  CHECK(Label(visitor, "Side/Price Wheel/Label") == "€0.99");
  CHECK(Label(visitor, "Paid/Spinner/Slots/Slot 1/Content/Big Icon/Big Counter") == "110,000");

  // Who cancels can't draw again.
  std::string names;
  visitor.server.log = [&](const std::string& line) {
    const size_t name = line.find("\"name\":\"wheel");
    // The key with its quotes and colon is 8 characters long, and so is a name like wheel1_1,
    // which explains both numbers.
    if (line.find("> InitPaymentRequest") != line.npos) names += line.substr(name + 8, 8) + " ";
  };
  for (int i = 0; i < 2; ++i) {
    visitor.Press("Side/Spin");
    EndPurchase(visitor.app, "Cancel");
    visitor.Wait();
  }
  const int before = Coins();
  visitor.Press("Side/Spin");
  EndPurchase(visitor.app, "Pay");
  visitor.Wait(2);
  // The coins are in the purse as soon as they are paid, but the counter keeps the old amount
  // until the wheel has stopped, or it would give the result away.
  CHECK(Coins() == before + 8000);
  const std::string counter = "CreditsPanel/Amount";
  CHECK(Label(visitor, counter) == AmountText(before));  // nobody knows yet
  visitor.Wait(24);
  CHECK(Label(visitor, counter) == AmountText(before + 8000));
  visitor.Press("Side/Spin");
  EndPurchase(visitor.app, "Cancel");
  visitor.Wait();
  // Two cancelled purchases and the paid one ask for the same wheel. Only paying moves on to the
  // next, which the last request names.
  CHECK(names == "wheel1_1 wheel1_1 wheel1_1 wheel1_2 ");
  visitor.Press("Close").Wait(2);
  CHECK(visitor.Place() == "MainHubState");
  CHECK(Label(visitor, "Left/WheelIcon/Tag/Label") == "5 to go");
  CheckThatServerAgrees(visitor);
}

TEST_CASE("what the server gives is taken off first, and comes back when it is collected") {
  Visitor visitor;
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  const int undos = Manager::Get<BoosterManager>()->GetBoosterCount("UNDO");
  double clockAhead = 0;
  RunCommand(visitor.server.server(), clockAhead,
      R"(gift 1 {"coins": 300, "keys": 5, "boosters": [{"boosterId": "UNDO", "cnt": 2}]})");
  visitor.Wait();
  REQUIRE(visitor.Place() == "CompensationState");
  CHECK(currency.coinsAmount == 3000);
  CHECK(currency.starsAmount == 0);
  // Checked while the popup is still open: a fresh record, in which the gift is already booked,
  // must leave it held back.
  CheckThatServerAgrees(visitor);

  visitor.Press("Panel/Claimer").Wait(2);
  CHECK(visitor.Place() == "MainHubState");
  CHECK(currency.coinsAmount == 3300);
  CHECK(currency.starsAmount == 5);
  CHECK(Manager::Get<BoosterManager>()->GetBoosterCount("UNDO") == undos + 2);
  CheckThatServerAgrees(visitor);
}

namespace {

// Leaves everything that opens in the garden, one way or another.
void ComeBackToGarden(Visitor& visitor) {
  // The limit ends a chain of popups that never stops. The function doesn't report this itself;
  // the caller notices when the garden's button can't be used.
  for (int popups = 0; popups < 50; ++popups) {
    visitor.Wait(3);
    if (visitor.Place() == "MainHubState") return;
    const std::string place = visitor.Place();
    auto* closable = dynamic_cast<IClosableUIState*>(TheScreens().currentState());
    if (closable) closable->CloseStateOnSystemButton();
    visitor.Wait(1);
    // The system button has worked if another screen is on top now, which then gets its own round.
    // Otherwise all buttons of this screen are pressed in turn.
    if (visitor.Place() != place) continue;
    for (const Ref<Button>& button : visitor.Layout().FindAllBelow<Button>()) {
      // An earlier press may have closed the screen and taken the remaining buttons with it, so
      // each one is tested right before its use.
      if (button) button->Press();
    }
  }
}

}  // namespace

TEST_CASE("whatever opens in the garden, it is booked once and the way to the next level is free") {
  Visitor visitor;
  for (const int levelsWon : {2, 5, 9, 12, 15, 20, 25, 30, 35, 45, 50}) {
    CAPTURE(levelsWon);
    WinLevels(levelsWon);
    // Clearing the day makes a present due in each round, on top of what the number of won levels
    // brings.
    visitor.server.server().LetHappen(1, [](Turn& turn) { turn.player.clear_lastdailydeal(); });
    TheScreens().SetState("MainHubState");
    ComeBackToGarden(visitor);
    visitor.Press("Below/PlayButton");
    REQUIRE(visitor.Place() == "StartGameState");
    visitor.Press("Panel/Close");
  }
  ComeBackToGarden(visitor);
  // One comparison at the end is enough: a reward booked twice or lost in an earlier round would
  // still show in the totals.
  CheckThatServerAgrees(visitor);
}
