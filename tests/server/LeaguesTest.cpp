/*
 * Plays through competitions by moving the clock of a test server and reading what it pushes to
 * the players. Season writes a fixed calendar, starts the server and sets the time to the first
 * moment of a cup, so that hours added later lead to a known phase. Pushes gather in each player,
 * which is why tests clear them before they count or index them. Points, prizes and table rows are
 * then compared with the calendar and the prizes in the content.
 */
#include <nlohmann/json.hpp>

#include "server/TestServer.h"

namespace {

// Three days of a cup, a day's pause, three days of looking for ladybirds. The masters have weeks.
struct Season : TestServer {
  // The content has to be in place before Start. With newPlayer each player begins with 1000
  // coins, the base of the sums below.
  Season() {
    std::ofstream(folder.path / "content/server.json") << R"({
      "newPlayer": {"player": {"currency": 1000}, "progress": {"levelProgress": 1}},
      "leagues": {
        "pauseSeconds": 86400, "fromLevel": 1, "rivals": ["Moss@frog", "Moss@frog", "Ivy@cat"],
        "competitions": [
          {"id": "cup", "goals": "STARS.2@LEVELS.1", "seconds": 259200, "winnersPoints": 300,
           "prizes": [{"lastPlace": 1, "rewards": [{"id": "CURRENCY", "amount": 500}]},
                      {"lastPlace": 9, "rewards": [{"id": "UNDO", "amount": 1}]}]},
          {"id": "specialItem", "seconds": 259200, "item": {"icon": "bug", "itemName": "ladybird"}, "itemWeights": [0, 5],
           "prizes": [{"lastPlace": 9, "rewards": [{"id": "UNDO", "amount": 1}]}]},
          {"id": "masters", "seconds": 518400, "levels": ["hill", "wood"]}]}})";
    Start();
    // Cup and ladybirds take three days each plus a day's pause, so a round lasts eight days and
    // 100 whole rounds end where a cup starts.
    network.time = 24h * 8 * 100;  // a cup begins
  }

  // The answer holds the table as JSON text, names mapped to points. Whoever asks stands under
  // "you", so the same table reads differently for two players.
  nlohmann::json Ranks(TestPlayer& player) {
    player.Ask("GetRankRequest");
    return nlohmann::json::parse(player.LastAnswer<messages::GetRankResponse>().ranks());
  }
};

}  // namespace

TEST_CASE("a competition runs, ends with a prize that is booked once, and makes way for the next") {
  Season season;
  TestPlayer anna(season);
  anna.ReachGarden();
  auto cup = anna.LastPush<messages::LeagueAvailable>();
  CHECK(cup.id() == "cup");
  CHECK(cup.firstentrance());
  CHECK(cup.time() == 3 * 24 * 60 * 60);
  CHECK(cup.content().find(R"("goldAmount":"500","goldType":"CURRENCY")") != std::string::npos);
  anna.StartGame();  // she had closed it before it could invite her
  anna.ReachGarden();
  // Still the first entrance, as she has neither opened the table nor scored. After both it is
  // false at her next login.
  CHECK(anna.LastPush<messages::LeagueAvailable>().firstentrance());
  season.Ranks(anna);

  anna.Ask("LeagueAddPointsRequest", R"({"delta":400})");
  CHECK(anna.Ask("LeagueAddPointsRequest", R"({"delta":5})") ==
        R"(LeagueAddPointsResponse {"points":405})");
  season.network.time += 24h;
  anna.StartGame();
  anna.ReachGarden();
  cup = anna.LastPush<messages::LeagueAvailable>();
  CHECK(!cup.firstentrance());
  CHECK(cup.trophies() == 405);
  CHECK(cup.time() == 2 * 24 * 60 * 60);

  // With the 24 hours before, this makes 72, the full length of the cup.
  season.network.time += 48h;
  anna.pushes.clear();
  // The second message must bring neither another push nor another 500 coins: 1000 + 500 stays
  // 1500.
  anna.Tell("LeagueFinishedRequest");
  anna.Tell("LeagueFinishedRequest");
  CHECK(anna.pushes ==
        std::vector<std::string>{
            R"(LeagueFinished {"id":"cup","rewards":"CURRENCY","amounts":"500","rank":1})"});
  CHECK(anna.Coins() == 1500);
  CHECK(season.Ranks(anna)["you"] == 405);  // the game shows the table for a while

  season.server->TimeHasPassed();
  // The pause takes 24 hours, so the ladybirds have been running for one.
  season.network.time += 25h;
  season.server->TimeHasPassed();
  anna.Ask("Ping");
  // Element 0 is still the LeagueFinished from above. The item is announced before the competition
  // that needs it.
  CHECK(anna.pushes[1] == R"(ItemsAvailable {"items":[{"icon":"bug","itemName":"ladybird"}]})");
  CHECK(anna.LastPush<messages::LeagueAvailable>().id() == "specialItem");

  anna.Ask("EnterLevelRequest", R"({"level":1})");
  CHECK(anna.LastAnswer<messages::EnterLevelResponse>().adhocconfig().itemweights(1) == 5);

  anna.Tell("AddItem", R"({"delta":3,"itemName":"ladybird"})");
  anna.StartGame();
  anna.pushes.clear();
  anna.ReachGarden();
  // The three ladybirds found before the restart are counted in the first push after it.
  CHECK(anna.pushes[0].find(R"("count":3)") != std::string::npos);
}

TEST_CASE("only who has nothing left to play can leave a competition with a prize before its end") {
  Season season;
  TestPlayer anna(season);
  anna.ReachGarden();
  // She has a point but also levels left to play, so asking for the end is met with silence.
  anna.Ask("LeagueAddPointsRequest", R"({"delta":1})");
  anna.pushes.clear();
  anna.Tell("LeagueFinishedRequest");
  CHECK(anna.pushes.empty());

  anna.Ask("MiniGameProgressRequest", R"({"progress":4})");
  anna.Tell("LeagueFinishedRequest");
  // One point is enough for first place here, since rivals gain theirs with time and the clock
  // hasn't been moved.
  CHECK(anna.LastPush<messages::LeagueFinished>().rank() == 1);
}

TEST_CASE("when many compete, they do so in groups of ten") {
  Season season;
  std::vector<std::unique_ptr<TestPlayer>> players;
  for (int i = 0; i < 25; ++i) {
    players.push_back(std::make_unique<TestPlayer>(season));
    players.back()->ReachGarden();
  }
  // Rivals come on top of the ten: 25 players make groups of 10, 10 and 5, with tables of 13, 13
  // and 8 rows.
  constexpr size_t rivals = 3;
  CHECK(season.Ranks(*players.front()).size() == 10 + rivals);
  CHECK(season.Ranks(*players[19]).size() == 10 + rivals);
  CHECK(season.Ranks(*players.back()).size() == 5 + rivals);
}

// Two names of a megabyte once made the table too long for a message, for the whole group.
TEST_CASE("nobody can take the table from the others with an endless name") {
  Season season;
  TestPlayer anna(season), ben(season);
  for (TestPlayer* player : {&anna, &ben}) player->ReachGarden();
  const std::string name(1'000'000, 'n');
  ben.Tell("SetNameNotification", R"({"name":")" + name + "\"}");
  ben.Ask("LeagueAddPointsRequest", R"({"delta":1})");
  // Anna stands under "you" and the rivals are called Moss and Ivy, so this row is Ben, still
  // without his endless name.
  CHECK(season.Ranks(anna).contains("Gardener@ace"));
}

TEST_CASE("no competition ends during a level, and one that ended while away is told first") {
  Season season;
  TestPlayer anna(season);
  anna.ReachGarden();
  anna.Ask("EnterLevelRequest", R"({"level":1})");
  anna.pushes.clear();
  // The cup ended after 72 hours, but she is in a level and must hear nothing yet.
  season.network.time += 80h;
  season.server->TimeHasPassed();
  anna.Ask("Ping");
  CHECK(anna.pushes.empty());

  // Now 100 hours have passed. The next competition began after 96, so one login has to tell of
  // both, the old one first.
  season.network.time += 20h;
  anna.StartGame();
  anna.ReachGarden();
  REQUIRE(anna.pushes.size() == 3);
  // Without points she isn't first, and places up to 9 get the UNDO.
  CHECK(anna.pushes[0].starts_with(R"(LeagueFinished {"id":"cup","rewards":"UNDO")"));
  CHECK(anna.pushes[2].starts_with(R"(LeagueAvailable {"id":"specialItem")"));
}

TEST_CASE(
    "players meet in one table, where rivals gain points with time and nobody has the same name") {
  Season season;
  TestPlayer anna(season), ben(season);
  for (TestPlayer* player : {&anna, &ben}) {
    // Both take the name of a rival. The table tells equal names apart by a number in front of the
    // @, so Ben sees Anna as "Ivy 2@cat".
    player->Tell("SetNameNotification", R"({"name":"Ivy@cat"})");
    player->ReachGarden();
  }
  anna.Ask("LeagueAddPointsRequest", R"({"delta":7})");
  int before = 0;
  // Thirteen looks from the start to the very end of the cup. The points of both Moss rivals
  // together may never fall between them.
  for (int hours = 0; hours <= 72; hours += 6) {
    const auto ranks = season.Ranks(ben);
    CHECK(ranks.size() == 5);
    CHECK(ranks["you"] == 0);
    CHECK(ranks["Ivy 2@cat"] == 7);
    const int now = ranks["Moss@frog"].get<int>() + ranks["Moss 2@frog"].get<int>();
    CHECK(now >= before);
    before = now;
    season.network.time += 6h;
  }
  CHECK(before > 100);
}

TEST_CASE("who has played all levels gets those of the masters, in turn") {
  Season season;
  TestPlayer anna(season);
  // With levels left to play there is no masters' league, and entering one costs nothing: the 1000
  // coins remain.
  CHECK(anna.Ask("GiveMeMasterLeagueRequest") == "Ping {}");
  CHECK(anna.Ask("EnterLevelLeagueRequest") == R"(EnterLevelLeagueResponse {"currency":1000})");
  CHECK(anna.pushes.empty());

  anna.Ask("MiniGameProgressRequest", R"({"progress":4})");
  anna.Ask("PlayerCurrencyRequest", R"({"delta":10000})");
  anna.ReachGarden();
  CHECK(anna.pushes.empty());  // a cup runs, but he couldn't win any more levels for it
  anna.Ask("GiveMeMasterLeagueRequest");
  CHECK(anna.LastPush<messages::LeagueAvailable>().id() == "masters");
  for (const char* level : {"hill", "wood", "hill"}) {
    anna.Ask("EnterLevelLeagueRequest");
    CHECK(anna.LastAnswer<messages::EnterLevelLeagueResponse>().name() == level);
    // A lost level must not move her on. If it did, two steps a round would bring "hill" again
    // where "wood" is expected.
    anna.Ask("FinishedLevelLeagueRequest", R"({"finishStateName":"LOSE"})");
    anna.Ask("EnterLevelLeagueRequest");
    anna.Ask("FinishedLevelLeagueRequest", R"({"finishStateName":"WIN"})");
  }
  // Six entries at 300 and three wins at 70 turn 11,000 into 9410.
  CHECK(anna.Coins() == 11000 - 6 * 300 + 3 * 70);
}
