/*
 * Tests offers that open at a level, run for a time and return after a pause, together with the
 * packs and the shop bonus they bring. Sale extends Market with its own content and restarts the
 * server with it. Buy goes the whole way of a purchase from registration to verdict, while
 * OffersIn turns the running offers into text that can be compared. The purse starts empty here,
 * so Coins shows exactly what was given.
 */
#include "server/TestMarket.h"

namespace {

struct Sale : Market {
  Sale() {
    std::ofstream(server.folder.path / "content/server.json") << R"({
      "shop": {"acceptsTestStore": true},
      "offers": {
        "offers": [
          {"shown": {"name": "summer", "priority": 3, "whiskeyId": 7}, "packs": ["gift", "tools"],
           "fromLevel": 2, "seconds": 100, "pauseSeconds": 50},
          {"shown": {"name": "Bonus_spring_1"}, "fromLevel": 3, "seconds": 100, "pauseSeconds": 50}],
        "packs": [{"name": "gift", "itemId": "null", "CURRENCY": 500},
                  {"name": "tools", "itemId": "tools.half", "CURRENCY": 6000, "ENTRIES": 2}],
        "bonuses": [{"id": "coins", "rewards": [{"id": "CURRENCY", "amount": 150}]}]}})";
    std::ofstream(server.folder.path / "content/model/shop.json") << R"({
      "shopItem.0.name": "cup", "shopItem.0.itemId": "coins.small", "shopItem.0.CURRENCY": 1000,
      "shopItem.0.bonusOffer": "coins" })";
    server.Start();
  }

  // Tells whether the server accepted the purchase. An empty txId means that it refused to
  // register it, and then nothing is paid or verified.
  bool Buy(TestPlayer& player, const std::string& name, const std::string& itemId) {
    const std::string txId = Register(player, name, itemId);
    const std::string id = "T" + std::to_string(++bought);
    return !txId.empty() && Verify(player, Pay(txId, itemId, id), itemId, id).result();
  }

  // Counts attempts, refused ones too, so no transaction number is used twice in a test.
  int bought = 0;
};

// Gives one piece per offer, like "summer: gift tools null, 100 s", and an empty text when none
// runs.
std::string OffersIn(TestPlayer& player) {
  player.Ask("InitRequest");
  std::string all;
  const auto progress = player.LastAnswer<messages::InitResponse>();
  for (const auto& offer : progress.offers()) {
    all += offer.name() + ": " + offer.itemid1() + " " + offer.itemid2() + " " + offer.itemid3() +
           ", " + std::to_string(offer.duration()) + " s";
  }
  return all;
}

}  // namespace

TEST_CASE("an offer begins for who has come far enough, ends, and comes again") {
  Sale sale;
  TestPlayer anna(sale.server);
  CHECK(OffersIn(anna) == "");
  anna.Ask("MiniGameProgressRequest", R"({"progress":2})");
  CHECK(OffersIn(anna) == "summer: gift tools null, 100 s");
  sale.server.network.Wait(40s);
  CHECK(OffersIn(anna) == "summer: gift tools null, 60 s");
  // 40 + 61 seconds are one more than the offer lasts.
  sale.server.network.Wait(61s);
  CHECK(OffersIn(anna) == "");

  anna.Ask("GetLevelsGradingRequest");
  // The pause ends 150 seconds after the beginning, and now 151 have passed. The offer returns
  // with its full time, this time as a push.
  sale.server.network.Wait(50s);
  sale.server.server->TimeHasPassed();
  anna.Ask("Ping");
  const auto news = anna.LastPush<messages::NewOfferNotification>();
  CHECK(news.offer().name() == "summer");
  CHECK(news.offer().duration() == 100);
}

TEST_CASE("what an offer sells is given once, and free only if it is") {
  Sale sale;
  TestPlayer anna(sale.server);
  CHECK(!sale.Buy(anna, "tools@7", "tools.half"));  // not offered yet
  anna.Ask("MiniGameProgressRequest", R"({"progress":2})");
  // The text doesn't matter here, only that the game has asked for its offers.
  OffersIn(anna);
  CHECK(anna.Ask("OfferPacksRequest", R"({"names":["gift","null","unknown"]})") ==
        R"(OfferPacksResponse {"offerPacks":[{"name":"gift","CURRENCY":500,"itemId":"null"}]})");

  anna.pushes.clear();
  for (const char* pack : {"gift", "gift", "tools", "cup", "unknown"})
    anna.Ask("GetFreeOfferPackRequest", R"({"name":")" + std::string(pack) + R"("})");
  // Only the first "gift" is booked. The second one, the two that cost money and the unknown one
  // bring a push each, which makes four.
  CHECK(anna.Coins() == 500);
  CHECK(anna.pushes.size() == 4);  // the game thinks that it has them, and hears better
  CHECK(OffersIn(anna) == "summer: gift_bought tools null, 100 s");

  // What is free can't be had through the store as well.
  CHECK(!sale.Buy(anna, "gift", "null"));
  CHECK(sale.Buy(anna, "tools@7", "tools.half"));
  CHECK(anna.Coins() == 6500);
  CHECK(!sale.Buy(anna, "tools@7", "tools.half"));
  // The offer ends before its time, as both packs are gone.
  CHECK(OffersIn(anna) == "");
}

TEST_CASE("the shop pays its bonus as long as the game announces it") {
  Sale sale;
  TestPlayer anna(sale.server);
  anna.Ask("MiniGameProgressRequest", R"({"progress":3})");
  CHECK(sale.Buy(anna, "cup", "coins.small"));
  // Her level is high enough, but the bonus hasn't been announced to her game yet, so only the
  // 1000 of the pack come.
  CHECK(anna.Coins() == 1000);

  anna.ReachGarden();
  CHECK(anna.LastPush<messages::NewOfferNotification>().offer().name() == "Bonus_spring_1");
  CHECK(anna.Ask("BonusOfferRequest").find(R"(\"rewardAmounts\":\"150\")") != std::string::npos);
  sale.server.network.Wait(101s);  // over, but the game still shows it
  CHECK(sale.Buy(anna, "cup", "coins.small"));
  // 1000 + 1000 + 150: the bonus is paid after its end too.
  CHECK(anna.Coins() == 2150);

  anna.StartGame();
  anna.ReachGarden();
  CHECK(sale.Buy(anna, "cup", "coins.small"));
  // The new login came during the pause and announced no bonus, so the pack pays its plain 1000
  // again.
  CHECK(anna.Coins() == 3150);
}
