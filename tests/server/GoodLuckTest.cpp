/*
 * Checks on a running test server what chance gives a player: the daily card, the free and paid
 * wheel, and the steps of the jackpot. Each server test writes its content before Start and then
 * asks as a player would. Since draws are random, the checks compare the drawn part or card with
 * the coins booked for it, not with a fixed result. Repeated requests must neither book nor draw
 * again.
 */
#include <nlohmann/json.hpp>
#include <set>

#include "rules/Jackpot.h"
#include "server/TestServer.h"

// What is drawn for the player: the card of the day and the wheel of fortune.

TEST_CASE("each day one of four cards is won and booked, and no second one") {
  TestServer server;
  // Every card also holds one UNDO, so the booster count at the end gives the number of days,
  // whichever cards were won.
  std::ofstream(server.folder.path / "content/server.json") << R"({"dailyDeal": {"cards": [
    {"rewards": [{"id": "CURRENCY", "amount": 1}, {"id": "UNDO", "amount": 1}]},
    {"rewards": [{"id": "CURRENCY", "amount": 10}, {"id": "UNDO", "amount": 1}]},
    {"rewards": [{"id": "CURRENCY", "amount": 100}, {"id": "UNDO", "amount": 1}]},
    {"rewards": [{"id": "CURRENCY", "amount": 1000}, {"id": "UNDO", "amount": 1}], "rarity": "RARE"},
    {"rewards": [{"id": "CURRENCY", "amount": 10000}, {"id": "UNDO", "amount": 1}]}]}})";
  server.Start();
  TestPlayer anna(server);
  int coins = 0;
  std::set<int> places;
  for (int day = 1; day <= 40; ++day) {
    server.network.time += 24h;
    anna.Ask("DailyDealNewRequest");
    const auto deal = anna.LastAnswer<messages::DailyDealNewResponse>();
    REQUIRE(deal.todisplay_size() == 4);
    // rewardidx counts from 1 and todisplay from 0, so place 1 is element 0.
    const auto& won = deal.todisplay(deal.rewardidx() - 1);
    coins += won.amount1();
    places.insert(deal.rewardidx());
    CHECK(anna.Coins() == coins);
    CHECK(anna.Ask("DailyDealNewRequest") == "DailyDealNewResponse {}");
  }
  // If the four places are equally likely, 40 draws miss one of them about 4 times in 100,000.
  CHECK(places == std::set{1, 2, 3, 4});
  anna.StartGame();
  CHECK(anna.player.playerboosters(messages::UNDO).cnt() == 40);
}

namespace {

// Eight parts that only bring coins: 1, 2, 3 … of the free wheel, 10,000 for each of the paid one.
void WriteWheels(TestServer& server) {
  std::string free, paid;
  for (int i = 1; i <= 8; ++i) {
    const std::string part = R"({"color": "RED", "rewards": [{"id": "CURRENCY", "amount": )";
    free += (i > 1 ? "," : "") + part + std::to_string(i) + "}]}";
    paid += (i > 1 ? "," : "") + part + "50000}]}";
  }
  std::ofstream(server.folder.path / "content/server.json")
      << R"({"wheel": {"everyLevels": 2, "itemId": "spin", "free": [)" << free << R"(], "paid": [)"
      << paid << "]}}";
  server.Start();
}

}  // namespace

TEST_CASE("the free wheel comes after some levels, and stays until it is spun") {
  TestServer server;
  WriteWheels(server);
  TestPlayer anna(server);
  CHECK(anna.Ask("InitRequest").find(R"("wheelsLevels":[2,4,6,8])") != std::string::npos);
  CHECK(anna.Ask("WateringWaitTimeRequest") == R"(WateringWaitTimeResponse {"lvlToNextWheel":2})");
  CHECK(anna.Ask("WheelModelRequest") == "WheelModelResponse {}");

  anna.Ask("MiniGameProgressRequest", R"({"progress":3})");
  CHECK(anna.Ask("WateringWaitTimeRequest") == "WateringWaitTimeResponse {}");
  anna.Ask("WheelModelRequest");
  const auto wheel = nlohmann::json::parse(anna.LastAnswer<messages::WheelModelResponse>().wheel());
  // Eight parts with three flat keys each make 24. Parts count from 0, so part.7 is the last,
  // written with amount 8.
  CHECK(wheel.size() == 24);
  CHECK(wheel["part.7.amount"] == "8");
  CHECK(wheel["part.7.type"] == "CURRENCY");

  anna.Ask("WheelRewardRequest");
  const int part = anna.LastAnswer<messages::WheelRewardResponse>().reward();
  // Part p pays p + 1 coins, for instance part 4 pays 5, because WriteWheels numbers its amounts
  // from 1.
  CHECK(anna.Coins() == part + 1);
  anna.Ask("WheelRewardRequest");  // there was no second one
  CHECK(anna.LastAnswer<messages::WheelRewardResponse>().reward() == part);
  CHECK(anna.Coins() == part + 1);
  // With progress 3 the next wheel is due at level 4, hence 1.
  CHECK(anna.Ask("WateringWaitTimeRequest") == R"(WateringWaitTimeResponse {"lvlToNextWheel":1})");
}

// The game adds the prize to the record that it got with its login, which has it already.
TEST_CASE("who hears of a prize only after a new login has it once") {
  TestServer server;
  WriteWheels(server);
  TestPlayer anna(server);
  anna.Ask("MiniGameProgressRequest", R"({"progress":3})");
  anna.Ask("WheelRewardRequest");
  server.Start();
  anna.Connect();
  anna.Ask("WheelRewardRequest");
  server.server->TimeHasPassed();
  anna.Ask("Ping");
  const int coins = anna.LastPush<messages::PlayerMessage>().currency();
  CHECK(coins == anna.player.currency());
  // Without this, two balances of zero would pass as equal too.
  CHECK(coins > 0);
}

TEST_CASE("a paid spin that isn't bought stays as it was drawn") {
  TestServer server;
  WriteWheels(server);
  TestPlayer anna(server);
  anna.Ask("WheelModelRequest", R"({"super":1})");
  const std::string drawn = anna.Ask("WheelRewardRequest", R"({"super":1})");
  // A new draw among eight parts would hardly match the first one twenty times in a row.
  for (int times = 0; times < 20; ++times)
    CHECK(anna.Ask("WheelRewardRequest", R"({"super":1})") == drawn);
  CHECK(anna.Coins() == 0);
}

TEST_CASE("the jackpot grows in steps of ten thousand") {
  // 250,000 plus 20% is 300,000 exactly, while 55,000 falls back to 50,000. Half more than two
  // billion would not fit a 32-bit int, and the value stays as it is.
  CHECK(rules::NextJackpot(250'000, 20) == 300'000);
  CHECK(rules::NextJackpot(123'456, 0) == 120'000);
  CHECK(rules::NextJackpot(50'000, 10) == 50'000);
  CHECK(rules::NextJackpot(2'000'000'000, 50) == 2'000'000'000);
}
