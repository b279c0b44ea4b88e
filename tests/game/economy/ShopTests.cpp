/*
 * Follows purchases from the buy button to the booked coins. The game announces a payment to the
 * server, the test store opens its window, EndPurchase answers it, and the server checks the
 * payment before anything is booked. Some tests press the shop's buttons, others call Buy
 * directly. The later ones stop the server or restart the game between these steps, and what was
 * paid must still be booked exactly once. The fixed sums rest on a new player's 3,000 coins.
 */
#include "economy/RemoteValidationIAPManager.h"
#include "engine/Preferences.h"
#include "game/economy/Purchases.h"
#include "model/IAPModel.h"
#include "model/ModelManager.h"

namespace {

constexpr const char* handful = "Offer/Row/OfferSc/Coins/Buy";     // 1,000 coins for 0.99
constexpr const char* seeds = "Offer/Row/OfferPackages/Pack/Buy";  // 2,000, 2 extra cards, 3 undos

}  // namespace

TEST_CASE("what was paid is there once, and the shop says thank you") {
  std::string payment;
  Visitor visitor;
  // Must listen before the button is pressed, since the request goes out before the store asks for
  // the money.
  visitor.server.log = [&](const std::string& line) {
    if (line.find("> InitPaymentRequest") != line.npos) payment = line;
  };
  const int undos = Manager::Get<BoosterManager>()->GetBoosterCount("UNDO");
  visitor.Open("ShopState").Wait(2).Press(seeds);
  // The price is sent in hundredths, so 199 stands for 1.99.
  CHECK(payment.find("\"price\":199") != payment.npos);
  EndPurchase(visitor.app, "Pay");
  visitor.Wait();
  CHECK(visitor.Place() == "TransactionCompleteState");
  // 3,000 from the start and 2,000 from the pack.
  CHECK(Coins() == 5000);
  CHECK(Manager::Get<BoosterManager>()->GetBoosterCount("UNDO") == undos + 3);

  visitor.Wait(1).Press("Panel/Continue");
  CHECK(visitor.Place() == "ShopState");
  visitor.Press("Close");
  CHECK(visitor.Place() == "MainHubState");
}

TEST_CASE("who doesn't pay gets nothing, and may try again at once") {
  Visitor visitor;
  visitor.Open("ShopState").Wait(2);
  // Both rounds and the purchase after them want the same product, so one that was broken off must
  // not block the next.
  for (const char* end : {"Cancel", "Fail"}) {
    visitor.Press(handful);
    EndPurchase(visitor.app, end);
    visitor.Wait();
    CHECK(visitor.Place() == "ShopState");
  }
  CHECK(Coins() == 3000);
  visitor.Press(handful);
  EndPurchase(visitor.app, "Pay");
  visitor.Wait();
  CHECK(Coins() == 4000);
}

TEST_CASE("the full shop has all packs, with their prices") {
  Visitor visitor;
  visitor.Open("ShopState").Wait(2).Press("Offer/Row/OfferSc/More").Wait(4);

  const IAPModel& model = *ModelManager::GetModule<IAPModel>();
  int packs = 0, coins = 0;
  for (int slot = 0; slot <= IAPModel::allPacksAmount; ++slot) {
    // The choice yields the counter itself, so ++ raises either coins or packs. Slots without a
    // name count for neither.
    if (!model.GetPackageName(slot).empty()) ++(model.GetPackageIsCoinsOnly(slot) ? coins : packs);
  }
  // Without this, an empty model and an empty shop would agree with each other.
  CHECK(packs > 0);
  CHECK(visitor.At("Full/Content/FullPackages").ChildCount() == packs);
  CHECK(visitor.At("Full/Content/FullSc").ChildCount() == coins);
}

TEST_CASE("a product that has no number on the server is noticed before anybody wants it") {
  TestApp app;
  app.Add("assets/events/Purchase", R"({ "GameEvent": {} })");
  app.Add("templates/Stall", R"({ "name": "Stall", "RemoteValidationIAPManager": {
      "purchaseEvent": "events/Purchase",
      "androidAdditionalData": [ { "product_id": "pack.frog" } ] } })");
  // The mistake shows as soon as the template is read, without any purchase.
  CHECK_THROWS_WITH(App::State<Content>().Get<Template>("Stall"),
      doctest::Contains("pack.frog has model id == 0 so the product it will not work"));
}

TEST_CASE("prices are exact") {
  // 1.15 * 100 is a little less than 115 in floating point and would be cut to 114. More than two
  // decimals are cut, not rounded: 10.999 gives 1099.
  for (const auto& [text, hundredths] : std::map<std::string, uint32_t>{
           {"1.15", 115}, {"4.99", 499}, {"0.99", 99}, {"10.999", 1099}, {"99", 9900}}) {
    CHECK_MESSAGE(ReadPrice(text).Hundredths() == hundredths, text);
  }
  // Refused are an empty text, a comma, a sign, a point without decimals, an exponent and a number
  // that doesn't fit into 32 bits.
  for (const char* text : {"", "1,5", "-1", "1.", "1e3", "99999999999"})
    CHECK_THROWS(ReadPrice(text));
}

TEST_CASE("the store says what is bought, and for how much, in the player's language") {
  // The name, the decimal comma and the place of the currency sign all come from these texts.
  Visitor visitor({{"texts/en.json", R"({ "shop.pack.1": "Picknick", "decimal.point": ",",
      "test.purchase.price": "{0} €" })"}});
  Manager::Get<RemoteValidationIAPManager>()->Buy("pack.picnic", "picnic", 6000, {}, {});
  visitor.Wait();
  SceneObject& receipt = *FindObject("TestPurchase")->At("Panel/Receipt");
  CHECK(receipt.At("Name")->Get<Text>().GetText() == "Picknick");
  CHECK(receipt.At("Price")->Get<Text>().GetText() == "5,99 €");
}

TEST_CASE("as long as the store is closed the shop waits, and the player may leave it") {
  GardenLoop garden;
  // The store opens when it finds its key.
  const auto key = garden.server.PlayerFolder().parent_path() / "server/testStore.pem";
  const auto hidden = key.parent_path() / "hidden.pem";
  rename(key, hidden);
  // The key has to be gone before the game starts anew, so that the first round meets a closed
  // store.
  garden.Restart();
  garden.Play(1);
  for (const bool isOpen : {false, true}) {
    CAPTURE(isOpen);
    // The key comes back without a restart: the store has to find it while the game runs.
    if (isOpen) rename(hidden, key);
    garden.Play(1);
    TheScreens().PushState("ShopState");
    garden.Play(1);
    CHECK((FindObject("Throbber") == nullptr) == isOpen);
    CHECK((FindObject("Pack") != nullptr) == isOpen);
    // The cast to a reference throws if the open screen can't be closed this way, so the test
    // can't pass over it.
    dynamic_cast<IClosableUIState&>(*TheScreens().currentState()).CloseStateOnSystemButton();
    garden.Play(1);
    CHECK(!FindObject("Throbber"));
    CHECK(garden.Place() == "MainHubState");
  }
}

TEST_CASE("who has waited for the server in vain isn't asked for his money later") {
  Visitor visitor;
  visitor.server.Stop();
  std::string reason;
  Manager::Get<RemoteValidationIAPManager>()->Buy("coins.handful", "handful", 1000, {},
      TheScreens().Do([&](const std::string& why) { reason = why; }));
  visitor.Wait(20);
  // By now the purchase has given up. If its request were still waiting, it would go out here and
  // the store would open its window.
  visitor.server.Start();
  visitor.Wait(30);
  CHECK(!FindObject("TestPurchase"));
  CHECK(reason == "TimeOut");
}

TEST_CASE("who has left before his payment was checked gets what he has bought all the same") {
  // For each place: how to get there, what to press to buy and to leave, and which screen is open
  // once the payment has been checked. Only the shop still says thank you afterwards.
  const struct {
    const char* place;
    std::function<void(Visitor&)> go;
    const char *buy, *leave, *later;
  } places[] = {
      {"ShopState", [](Visitor& visitor) { visitor.Open("ShopState"); }, handful, "Close",
          "TransactionCompleteState"},
      {"WheelOfFortuneState",
          [](Visitor&) { GardenLoop::Screen().Perform("OpenPremiumWheel(false)"); }, "Side/Spin",
          "Close", "MainHubState"},
      {"OfferpackState", [](Visitor&) { WinLevels(12); }, "Panel/Tile/Buy", "Panel/Close",
          "MainHubState"},
  };
  for (const auto& [place, go, buy, leave, later] : places) {
    CAPTURE(place);
    Visitor visitor;
    TakePresents(visitor.server);
    go(visitor);
    visitor.Wait(4);
    REQUIRE(visitor.Place() == place);
    visitor.Press(buy);
    // The purchase is already announced, so the store can take the money, but nobody can check the
    // payment yet.
    visitor.server.Stop();
    EndPurchase(visitor.app, "Pay");
    visitor.Wait().Press(leave);
    CHECK(visitor.Place() == "MainHubState");
    visitor.server.Start();
    visitor.Wait(10);
    CHECK(visitor.Place() == later);
    // A purchase that is through must not stay noted as begun.
    CHECK(visitor.app.preferences().GetString("initializedPack").empty());
  }
}

TEST_CASE("the same pack isn't paid twice at once") {
  Visitor visitor;
  int paid = 0;
  const auto listening = visitor.app.logger->Listen(
      [&](const LogEntry& entry) { paid += entry.message == "[TEST STORE] Paid: coins.handful"; });
  // Both purchases are asked for before either is paid, so two windows wait for an answer.
  for (int window = 0; window < 2; ++window) {
    Manager::Get<RemoteValidationIAPManager>()->Buy("coins.handful", "handful", 1000, {}, {});
    visitor.Wait();
  }
  visitor.server.Stop();  // the first payment stays on its way
  for (int window = 0; window < 2; ++window) {
    EndPurchase(visitor.app, "Pay");
    visitor.Wait(0.5);
  }
  CHECK(!FindObject("TestPurchase"));
  visitor.server.Start();
  visitor.Wait(70);
  // Both windows were answered with "Pay", but the store took money once: 3,000 and 1,000 make
  // 4,000.
  CHECK(paid == 1);
  CHECK(Coins() == 4000);
}

// Each purchase is broken off at another moment: the game or the server ends, before or after the
// player has paid. At the end all that was paid is booked, each payment once.
TEST_CASE("nothing that was paid is lost, whatever breaks") {
  GardenLoop garden;
  garden.Play(1);
  const int before = Coins();
  int paid = 0;
  const auto listening = garden.loop.app().logger->Listen(
      [&](const LogEntry& entry) { paid += entry.message == "[TEST STORE] Paid: coins.handful"; });
  for (int moment = 0; moment < 40; ++moment) {
    Manager::Get<RemoteValidationIAPManager>()->Buy("coins.handful", "handful", 1000, {}, {});
    garden.Play(0.5);
    // No window opens while an earlier purchase is still in the way. Such a round pays nothing and
    // doesn't count.
    if (FindObject("TestPurchase")) EndPurchase(garden.loop.app(), "Pay");
    // Each round breaks off a sixtieth later than the one before, from 0 up to 39/60.
    garden.Play(moment / 60.0);
    // The window hides for a moment; then the store takes the money.
    if (moment % 2) {
      garden.server.Stop();
      garden.Play(0.2);
      garden.server.Start();
    }
    // Together with the odd rounds above, every four rounds go through all cases: 0 restarts the
    // game, 1 stops the server and restarts the game, 2 breaks nothing, 3 only stops the server.
    if (moment % 4 < 2) garden.Restart();
    garden.Play(5);
  }
  // If hardly anything were paid, the sum below would be right without proving much.
  CHECK(paid > 20);
  CHECK(Coins() == before + paid * 1000);
  // After another start the coins must still be there, and no payment may be booked again.
  garden.Restart();
  garden.Play(2);
  CHECK(Coins() == before + paid * 1000);
}
