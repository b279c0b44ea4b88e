/*
 * Takes purchases through registration, payment and verification, and checks that each receipt is
 * worth its goods exactly once. Register gives a txId, Pay turns it into a receipt, and Verify
 * hands that to the server, which books it. Between these steps the tests restart the server or
 * the game, alter receipts or swap players. The balance at the end, counted from the 1000 coins of
 * a new player, shows whether anything was lost or doubled.
 */
#include <random>

#include "server/TestMarket.h"

TEST_CASE("what was paid is delivered once, whatever breaks in between") {
  Market market;
  TestPlayer anna(market.server);
  const std::string txId = market.Register(anna, "party", "pack.large");
  const std::string receipt = market.Pay(txId, "pack.large", "T1");
  // Server and game both start anew between payment and verification, so the registration has to
  // outlive them.
  market.server.Start();
  anna.StartGame();

  CHECK(market.Verify(anna, receipt, "pack.large", "T1").result());
  CHECK(anna.Coins() == 33000);
  CHECK(anna.pushes[1].starts_with(R"(PlayerMessage {"id":"1","currency":33000)"));

  const auto again = market.Verify(anna, receipt, "pack.large", "T1");
  CHECK(again.result());
  CHECK(again.verificationresult() == messages::ALREADY_CLAIMED);
  CHECK(anna.Coins() == 33000);
  CHECK(anna.Ask("InitRequest").find(R"("isPayer":true)") != std::string::npos);

  anna.Tell("StartNewGamePlus");  // a new story, the same purse of the store
  CHECK(market.Verify(anna, receipt, "pack.large", "T1").result());
  // The receipt is accepted so that the game can let go of it, but its coins aren't paid into the
  // new story.
  CHECK(anna.Coins() == 1000);
}

TEST_CASE("wherever a purchase is interrupted, what the store has sold is delivered once") {
  Market market;
  TestPlayer anna(market.server);
  std::minstd_rand chance(1);
  // Lets up to five waiting steps run, then breaks something or nothing: 0 restarts server and
  // game, 1 the server with a new connection, 2 only the game, 3 to 5 leave all as it is. The
  // fixed seed repeats the same numbers in each run.
  const auto mayBreak = [&] {
    for (int i = chance() % 6; i > 0; --i) market.server.network.loop.RunReady();
    const int what = chance() % 6;
    if (what < 2) market.server.Start();
    if (what == 0 || what == 2) anna.StartGame();
    if (what == 1) anna.Connect();
  };

  std::vector<std::string> unfinished;  // receipts, until the server has said its word
  int sold = 0;
  // After 100 purchases no new ones begin, but the rounds go on until each receipt has its
  // verdict.
  for (int purchase = 1; purchase <= 100 || !unfinished.empty(); ++purchase) {
    const std::string id = "T" + std::to_string(purchase);
    const std::string txId =
        purchase <= 100 ? market.Register(anna, "cup", "coins.small", mayBreak) : "";
    // If the registration was interrupted, nothing is paid and nothing counts as sold.
    if (!txId.empty()) {
      unfinished.push_back(market.Pay(txId, "coins.small", id));
      ++sold;
    }
    // As after each login. Verdicts that come late are heard next time.
    for (const std::string& receipt : std::vector(unfinished)) {
      // A receipt may come from an earlier round, so its number is read from it and not taken from
      // id. The loop runs over a copy, because a verdict erases from the list.
      const std::string number =
          TestStoreKey::Load(market.server.folder.path / "data/testStore.pem")
              .Read(receipt)
              ->transactionId;
      if (market.Verify(anna, receipt, "coins.small", number, mayBreak).result())
        std::erase(unfinished, receipt);
    }
  }
  // Makes sure that enough purchases got through for the sum below to mean something.
  CHECK(sold > 25);
  CHECK(anna.Coins() == 1000 + 5000 * sold);
}

TEST_CASE("nobody gets what wasn't paid") {
  Market market;
  TestPlayer anna(market.server), ben(market.server);
  // A name and an item that don't belong together get no txId.
  CHECK(market.Register(anna, "party", "coins.small").empty());
  CHECK(market.Register(anna, "unknown", "").empty());

  const std::string txId = market.Register(anna, "party", "pack.large");
  const std::string paid = market.Pay(txId, "pack.large", "T1");
  std::string forged = paid;
  // Changes only the number inside a receipt that is already made.
  forged.replace(forged.find(R"(T1\\\)"), 2, "T2");
  // Pays for the small pack under the txId of the large one.
  const std::string cheap = market.Pay(txId, "coins.small", "T3");
  CHECK(!market.Verify(anna, forged, "pack.large", "T2").result());
  CHECK(!market.Verify(anna, paid, "pack.large", "T2").result());
  CHECK(!market.Verify(anna, cheap, "coins.small", "T3").result());
  CHECK(!market.Verify(anna, "{}", "pack.large", "T1").result());
  // The receipt is genuine, but the purchase was registered by Anna.
  CHECK(!market.Verify(ben, paid, "pack.large", "T1").result());
  CHECK(anna.Coins() == 1000);
  CHECK(ben.Coins() == 1000);
  CHECK(market.server.log.find(txId) == std::string::npos);

  std::ofstream(market.server.folder.path / "content/server.json") << "{}";  // real money only
  market.server.Start();
  anna.StartGame();
  // Without acceptsTestStore in the content, even her genuine receipt counts for nothing.
  CHECK(!market.Verify(anna, paid, "pack.large", "T1").result());
}

TEST_CASE("a bought spin pays the jackpot that the wheel showed") {
  const struct {
    const char* opened;
    const char* purchase;
    int coins;
  } cases[] = {
      {R"({"super":1})", "wheel7_1", 100'000},
      {R"({"super":1})", "wheel7_3", 220'000},  // 150,000 and then 225,000, in steps
      {R"({"super":1,"allTime":true})", "wheel7_1", 100'000},
  };
  for (const auto& spin : cases) {
    CAPTURE(spin.purchase);
    // A new market for each case, so that "T1" and the purse of 1000 coins are fresh.
    Market market;
    TestPlayer anna(market.server);
    anna.Ask("WheelModelRequest", spin.opened);
    anna.Ask("WheelRewardRequest", R"({"super":1})");
    const std::string txId = market.Register(anna, spin.purchase, "spin");
    CHECK(market.Verify(anna, market.Pay(txId, "spin", "T1"), "spin", "T1").result());
    CHECK(anna.Coins() == 1000 + spin.coins);
  }
}
