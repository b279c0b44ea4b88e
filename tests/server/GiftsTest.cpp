/*
 * Follows presents from the server, gifts from the console and rewards for an update, until the
 * game has shown them. Both are booked and pushed only after ReachGarden, whatever was asked
 * before. Until the game has heard of one it must outlast a lost line and a new server, and
 * afterwards it must not come again.
 */
#include "server/Console.h"
#include "server/TestServer.h"

namespace {

// Starts with a space because it is put right behind the player's number in the command and behind
// the message's name in the expected text.
constexpr char gift[] =
    R"( {"coins":300,"freeEntries":1,"boosters":[{"boosterId":"UNDO","cnt":2}]})";
const std::string told = std::string("CompensationNotification") + gift;

void Give(TestServer& server, int playerId) {
  double clockAhead = 0;
  RunCommand(*server.server, clockAhead, "gift " + std::to_string(playerId) + gift);
}

}  // namespace

TEST_CASE("a gift is booked, and shown before its boosters are in the player's record") {
  TestServer server;
  TestPlayer anna(server);
  anna.ReachGarden();
  Give(server, 1);
  anna.Ask("Ping");
  REQUIRE(anna.pushes.size() == 2);
  // The 300 coins are in the record already, while the boosters follow with the notification.
  CHECK(anna.pushes[0].starts_with(R"(PlayerMessage {"id":"1","currency":1300,"playerBoosters":)"));
  CHECK(anna.pushes[0].find("cnt") == std::string::npos);
  CHECK(anna.pushes[1] == told);

  anna.StartGame();
  CHECK(anna.player.currency() == 1300);
  CHECK(anna.player.freeentries() == 1);
  CHECK(anna.player.playerboosters(messages::UNDO).cnt() == 2);
}

TEST_CASE("who is away finds a gift at the next start, once the game can show it") {
  TestServer server;
  TestPlayer anna(server);
  anna.Ask("Disconnect");
  Give(server, 1);

  anna.StartGame();
  // Nothing is booked yet, although the gift was given before this start.
  CHECK(anna.player.currency() == 1000);
  anna.Ask("InitRequest");
  CHECK(anna.pushes.empty());
  anna.ReachGarden();
  CHECK(anna.pushes.back() == told);
  CHECK(anna.Coins() == 1300);

  server.network.Wait(10s);
  anna.Ask("Disconnect");  // the line still carries something, so it has heard
  anna.pushes.clear();
  anna.StartGame();
  anna.ReachGarden();
  CHECK(anna.pushes.empty());
}

TEST_CASE("what the server says gets lost neither with the line nor with the server") {
  for (const bool gameRestarts : {false, true}) {
    CAPTURE(gameRestarts);
    TestServer server;
    TestPlayer anna(server);
    anna.ReachGarden();
    anna.client = nullptr;
    Give(server, 1);
    // The new server knows the gift only from the disk.
    server.Start();

    if (gameRestarts) {
      anna.StartGame();
      anna.ReachGarden();
    } else {
      anna.Connect();
      anna.Tell("ReconnectNotification");
    }
    server.server->TimeHasPassed();
    anna.Tell("ReconnectNotification");  // the game's indicator was shown meanwhile
    REQUIRE(anna.pushes.size() == 2);
    CHECK(anna.pushes[0] == told);
    CHECK(anna.pushes[1].starts_with("PlayerMessage"));  // which the game shows without the gift
    // Booked once, in spite of the new server and the repeated notifications.
    CHECK(anna.Coins() == 1300);
  }
}

TEST_CASE("an update is rewarded once") {
  TestServer server;
  // These settings give a new player no coins, so the 500 at the end are the reward alone.
  std::ofstream(server.folder.path / "content/server.json")
      << R"({"gameVersion": {"updateRewards": [{"id": "CURRENCY", "amount": 500}]}})";
  server.Start();
  TestPlayer anna(server);
  anna.ReachGarden();
  CHECK(anna.pushes.empty());

  anna.gameVersion = "1.1";
  for (int starts = 0; starts < 2; ++starts) {
    anna.StartGame();
    anna.ReachGarden();
    server.network.Wait(10s);
    // Still 500 after the second start with the same version.
    CHECK(anna.Coins() == 500);
  }
  CHECK(anna.pushes == std::vector<std::string>{
                           R"(GameUpdateNotification {"rewards":"CURRENCY","amounts":"500"})"});
}
