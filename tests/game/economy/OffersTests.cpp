/*
 * Plays the customer's side of the offers: a visitor starts the game with its own server, and the
 * checks read the open screen, its labels and the coins. Offers reach the game by levels won, by
 * changed server settings or by notifications pushed straight from the server. A purchase goes
 * from the buy button through the test store's window to TransactionCompleteState, and Continue
 * leads on from there. The waits between the steps let the game and its server talk, so a check
 * that comes too early sees the old screen.
 */
#include <regex>

#include "economy/OfferpackManager.h"
#include "game/economy/Purchases.h"
#include "protocol/Messages.h"

namespace {

// A buy button has to be pressed first, because EndPurchase taps in the window that this opens.
// The wait leaves time for the payment to be checked and booked.
void Pay(Visitor& visitor) {
  EndPurchase(visitor.app, "Pay");
  visitor.Wait(3);
}

// Wins so many levels that the server makes its offers, and waits for them.
struct Customer : Visitor {
  // The texts replace content files by their path, so a test can hand in a changed template.
  explicit Customer(int levels, const Texts& texts = {}) : Visitor(texts) {
    TakePresents(server);
    WinLevels(levels);
    Wait(4);
  }
};

}  // namespace

TEST_CASE("offers open in the garden one after the other, and what was bought is theirs") {
  Customer visitor(20);
  REQUIRE(visitor.Place() == "OfferpackState");
  CHECK(Label(visitor, "Panel/Tile/Buy/Label") == "€7.99");
  CHECK(Label(visitor, "Panel/Tile/Before/Label") == "€12.99");  // as in the shop
  CHECK(Label(visitor, "Panel/Tile/Rewards/SlotsMedium/1/Name") == "Extra cards");
  // Taken before the purchase, so that the later sums don't depend on what the won levels brought.
  const int before = Coins();
  visitor.Press("Panel/Tile/Buy");
  Pay(visitor);
  CHECK(visitor.Place() == "TransactionCompleteState");
  visitor.Press("Panel/Continue").Wait(2);
  CHECK(Coins() == before + 14000);

  // The second one has a gift, which is given once.
  REQUIRE(visitor.Place() == "OfferpackState");
  int claims = 0;
  visitor.server.log = [&](const std::string& line) {
    // The comparison adds 1 for a line that names the request and 0 for any other.
    claims += line.find("> GetFreeOfferPackRequest") != line.npos;
  };
  const std::string button = "Panel/Tiles/1/ButtonAlternative";  // as the server lists them
  visitor.Press(button).Wait(2);
  // 14,000 were bought and the gift adds 500.
  CHECK(Coins() == before + 14500);
  visitor.Press("Panel/Continue");
  const std::string timeLeft = Label(visitor, "Panel/Timer/Time");
  visitor.Wait(20);
  CHECK(visitor.Place() == "OfferpackState");  // the others are still for sale
  // These are texts, compared from the left. That works for times as long as both have the same
  // number of digits.
  CHECK(Label(visitor, "Panel/Timer/Time") < timeLeft);
  // The button may be gone after the gift was taken. If it is still there, another press must not
  // send a second request.
  if (visitor.At(button).IsActive()) visitor.Press(button);
  CHECK(claims == 1);

  visitor.Press("Panel/Close").Wait(2);
  CHECK(visitor.Place() == "MainHubState");
  CHECK(visitor.At("Left/OfferButton/Flowers/Visible").IsActive());
  // Closing the window doesn't end the offer: it stays under a button in the garden, which opens
  // it again.
  visitor.Press("Left/OfferButton/Flowers");
  CHECK(visitor.Place() == "OfferpackState");
}

TEST_CASE("the most important offer opens first, and the garden comes back after the last one") {
  Customer visitor(0);
  // Neither rising nor falling, so the order of arrival can't give the expected result by chance,
  // forwards or backwards.
  for (const int priority : {1, 5, 3}) {
    messages::NewOfferNotification news;
    messages::Offer& offer = *news.mutable_offer();
    offer.set_name("offer " + std::to_string(priority));
    offer.set_priority(priority);
    // The badge tells the offers apart: priority 5 shows as "50%".
    offer.set_percentdeal(priority * 10);
    offer.set_itemid1("offer tools");
    offer.set_itemid2("null");
    offer.set_prefab("One");
    offer.set_duration(7200);
    visitor.server.server().Push(1, news);
  }
  visitor.Wait(1);
  for (const char* percent : {"50%", "30%", "10%"}) {
    visitor.Wait(1);
    REQUIRE(visitor.Place() == "OfferpackState");
    CHECK(Label(visitor, "Panel/Tile/Badge/Amount") == percent);
    visitor.Press("Panel/Close");
  }
  visitor.Wait(1);
  REQUIRE(visitor.Place() == "MainHubState");
  // The garden must not only be seen but also answer again.
  visitor.Press("Below/PlayButton");
  CHECK(visitor.Place() == "StartGameState");
}

TEST_CASE("of offers that are as important, the server's last one opens first") {
  Visitor visitor(ServerThat([](nlohmann::json& settings) {
    auto& offers = settings["offers"]["offers"];
    // Two copies of one offer have the same priority. The new array is complete before it replaces
    // the old one, from which it is read.
    offers = nlohmann::json::array({offers[0], offers[0]});
    for (const int percent : {20, 40}) {
      // 20 goes to place 0 and 40 to place 1, so the 40% offer is the last in the list.
      auto& offer = offers[percent / 20 - 1];
      // This visitor has won no level, so the offer must not ask for one.
      offer["fromLevel"] = 0;
      offer["shown"]["name"] = "offer " + std::to_string(percent);
      offer["shown"]["percentDeal"] = percent;
    }
  }));
  for (const char* percent : {"40%", "20%"}) {
    visitor.Wait(2);
    REQUIRE(visitor.Place() == "OfferpackState");
    CHECK(Label(visitor, "Panel/Tile/Badge/Amount") == percent);
    visitor.Press("Panel/Close");
  }
}

TEST_CASE("a bonus offer puts something on top of what the shop sells") {
  Visitor visitor(ServerThat([](nlohmann::json& settings) {
    auto& sales = settings["offers"];
    // A copy, not a reference, since the list it comes from is replaced below.
    auto bonus = sales["offers"].back();
    bonus["fromLevel"] = 0;
    sales["offers"] = nlohmann::json::array({bonus});
    auto& extra = sales["bonuses"].back();
    extra["showCoinsPrc"] = true;
    // The pack bought below has 1,000 coins, so 150 more are the 15% that its badge shows.
    extra["rewards"][0]["amount"] = 150;
  }));
  visitor.Wait(2);
  REQUIRE(visitor.Place() == "BonusOfferState");
  visitor.Press("Panel/GetButton").Wait(3);
  REQUIRE(visitor.Place() == "ShopState");
  CHECK(visitor.At("BonusTitle").IsActive());
  CHECK(Label(visitor, "Offer/Row/OfferSc/Coins/BonusBadge/TextIcon/Counter") == "+15%");
  const int before = Coins();
  visitor.Press("Offer/Row/OfferSc/Coins/Buy");
  Pay(visitor);
  // The first window shows only what was paid for; the bonus has a window of its own.
  CHECK(Label(visitor, "Panel/Coins/CurrencyAmount") == "1,000");
  visitor.Press("Panel/Continue").Wait(2);
  CHECK(visitor.Place() == "TransactionCompleteState");  // the second one, for the bonus
  CHECK(Label(visitor, "Panel/Coins/CurrencyAmount") == "150");
  CHECK(Coins() == before + 1150);
  visitor.Press("Panel/Continue").Wait(1).Press("Close").Wait(1);
  CHECK(visitor.At("Left/OfferButton/Bonus/Visible").IsActive());
  CHECK(Label(visitor, "Left/OfferButton/Bonus/Visible/Tag/Label") >= "71:59:57");  // as at first
}

TEST_CASE("offers that make no sense are left out") {
  Visitor visitor(ServerThat([](nlohmann::json& settings) {
    settings["offers"]["packs"].push_back(
        {{"name", "dull"}, {"icon", "ghost"}, {"itemId", "offer.tools"}, {"CURRENCY", 5}});
  }));
  TakePresents(visitor.server);
  // Each offer pushed with this has one thing wrong, in turn: the percentage, the window's name,
  // the item, and the picture of the pack added above.
  const auto offer = [&](const char* name, int percent, const char* window, const char* item) {
    messages::NewOfferNotification news;
    news.mutable_offer()->set_name(name);
    news.mutable_offer()->set_percentdeal(percent);
    news.mutable_offer()->set_prefab(window);
    news.mutable_offer()->set_itemid1(item);
    visitor.server.server().Push(1, news);
  };
  offer("gratis", 100, "One", "offer tools");
  offer("strange", 20, "../../server", "offer tools");
  offer("unknown", 20, "One", "ghost");
  offer("without a picture", 20, "One", "dull");
  visitor.Wait(3);
  CHECK(visitor.Place() == "MainHubState");
  // They must not wait under the garden's button either.
  CHECK(!Manager::Get<OfferpackManager>()->CurrentUnderButton());
  const auto errors = visitor.app.logger->TakeErrors();
  CHECK(!errors.empty());
  // Only the window's name that is a path may be logged as an error; the other offers are dropped
  // without one.
  for (const std::string& error : errors) CHECK(error.ends_with("each part must be a name"));
}

TEST_CASE(
    "an offer whose tile lacks a picture for what is in it is logged, and the next one opens") {
  const std::string file = "templates/shop/OfferTileLarge.json";
  const std::string tile = *Folder(PROJECT_FOLDER "/content").Read(file);
  // Finds the whole quoted path, such as "Rewards/SlotsMedium", and leaves an empty text in its
  // place.
  const std::regex places("\"Rewards/Slots\\w+\"");
  Customer visitor(20, {{file, std::regex_replace(tile, places, "\"\"")}});  // the tile itself
  CHECK(!visitor.app.logger->TakeErrors().empty());
  // The first offer has a single Panel/Tile, so a numbered tile shows that the second one is open.
  CHECK(visitor.At("Panel/Tiles/1").IsActive());  // those of the next one
}
