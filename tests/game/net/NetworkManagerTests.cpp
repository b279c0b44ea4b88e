/*
 * Plays a game against a server that the test can start, stop and spoil, and checks what the two
 * say to each other. An Ear takes over the server's log and keeps what the game said, so that
 * requests can be put in order or counted. App and server move on while the test plays some
 * seconds, therefore each expectation follows a Play that is long enough. Stopping and starting
 * the server between such stretches stands for a broken line.
 */
#include "net/NetworkManager.h"

#include <algorithm>

#include "TestLog.h"
#include "engine/Button.h"
#include "engine/Preferences.h"
#include "engine/Scenes.h"
#include "game/Garden.h"
#include "protocol/Messages.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"
#include "server/GameServer.h"

namespace {

NetworkManager& Network() { return *Manager::Get<NetworkManager>(); }

// What a game says to its server: "PlayerCurrencyRequest {"delta":45}".
class Ear {
 public:
  // The log callback is replaced, not added to, so a server has one Ear at a time. It holds
  // `this`, so the Ear has to stay where it was made. Lines without " > " are dropped, and the 3
  // is the length of that mark.
  explicit Ear(SoloServer& server) {
    server.log = [this](const std::string& line) {
      const size_t from = line.find(" > ");
      if (from != line.npos) heard.push_back(line.substr(from + 3));
    };
  }

  // Only the beginning is compared: a bare message name counts it with whatever fields, while a
  // name with the start of its JSON counts just those with that value.
  int Count(const std::string& beginning) const {
    return static_cast<int>(std::ranges::count_if(
        heard, [&](const std::string& line) { return line.starts_with(beginning); }));
  }

  std::vector<std::string> heard;
};

}  // namespace

TEST_CASE("a game that starts asks for each thing once, and for nothing before its time") {
  SoloServer server(PROJECT_FOLDER "/content");
  const Ear ear(server);
  TestApp app({Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)});
  server.OpenGarden();
  std::string asked;
  // "LoginRequest {…}" is cut at the blank, then loses the 7 letters of "Request" and is noted as
  // "Login ". Notifications have another ending and are left out.
  for (const std::string& line : ear.heard) {
    const std::string name = line.substr(0, line.find(' '));
    if (name.ends_with("Request")) asked += name.substr(0, name.size() - 7) + " ";
  }
  // Only the order up to Init is fixed. What follows may change freely, except that the two
  // requests below must not be repeated anywhere in the start.
  CHECK(asked.starts_with("Login Model Translation CheckVersion PlayerDifficultyLevel Init "));
  CHECK(ear.Count("GetLevelsGradingRequest") == 1);
  CHECK(ear.Count("PlayerDifficultyLevelRequest") == 1);
}

TEST_CASE("an answer reaches who has asked, then who hears such messages, and no other does") {
  Garden garden;
  garden.app.Play(0.1);  // the garden has asked the same
  std::string order;
  const Ref<NetworkManager> network = &Network();
  // This listener registers first and is still served last, which shows that the order comes from
  // the kind of handler and not from the time of registering.
  NetworkManager::Hear<messages::WateringWaitTimeResponse>(
      network->Do([&](const messages::WateringWaitTimeResponse&) { order += "hears "; }));
  network->GetWateringTime(
      network->Do([&](const messages::WateringWaitTimeResponse&) { order += "asked "; }));
  garden.app.Play(0.1);
  CHECK(order == "asked hears ");

  // Nobody waits for this one, as the handler of the question above was used up by its answer.
  // Only the lasting listener is called again.
  messages::WateringWaitTimeResponse push;
  garden.server.server().Push(1, push);
  garden.app.Play(0.1);
  CHECK(order == "asked hears hears ");

  // A Ping is answered with a Ping, so a handler for an InitResponse doesn't fit. The handler must
  // stay uncalled and the mismatch must be logged.
  network->Ask<messages::InitResponse>(messages::Ping(),
      network->Do([](const messages::InitResponse&) { FAIL("that is no such answer"); }));
  garden.app.Play(0.1);
  CHECK(garden.app.logger->TakeErrors() ==
        std::vector<std::string>{"To Ping {} the server answered Ping {}"});
}

TEST_CASE("what is earned while the server is away is booked once, and the player plays on") {
  Garden garden;
  const int coins = Coins();
  // The Ear comes after the garden has started, so the counts below hold only what is said from
  // here on.
  Ear ear(garden.server);
  garden.server.Stop();
  Manager::Get<CurrencyManager>()->AddCurrency(45);
  garden.app.Play(20);  // longer than one attempt to log in
  Manager::Get<CurrencyManager>()->AddCurrency(45);
  Network().SaveGardensData("a bench");
  CHECK(Network().isIndicatorShown);
  // Both sums of 45 show at once, without any answer from the server. After the reconnection the
  // balance must still be 90 higher: neither lost nor added a second time.
  CHECK(Coins() == coins + 90);

  garden.server.Start();
  garden.app.Play(20);
  CHECK(Coins() == coins + 90);
  CHECK_FALSE(Network().isIndicatorShown);
  CHECK(ear.Count("PlayerCurrencyRequest") == 2);
  CHECK(ear.Count("GardenNotification") == 1);
  CHECK(ear.Count("ReconnectNotification") == 1);
}

// It stayed behind the loading screen for ever.
TEST_CASE("a player whom the server can't let in is told at once") {
  SoloServer server(PROJECT_FOLDER "/content");
  TestApp app({Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)});
  // The table has to go before the server serves, so that the very first login already fails.
  Database(server.PlayerFolder().parent_path() / "server/accounts.db").Run("DROP TABLE accounts");
  server.Serve();
  App::State<Scenes>().Load("Initial");
  app.Play(3);
  CHECK(TheScreens().IsCurrentStateA<GenericPopupState>());
  CHECK(app.logger->TakeErrors().size() == 1);
}

TEST_CASE(
    "a game that finds no server says so after a minute, and starts anew when it is told to") {
  GameStart start;
  const Ear ear(start.server);
  start.server.Stop();
  start.Play(50);
  // After 50 seconds the game still waits without any screen. The next 20 take it past the minute.
  CHECK(TheScreens().currentState() == nullptr);
  start.Play(20);
  REQUIRE(TheScreens().IsCurrentStateA<GenericPopupState>());

  start.server.Start();
  // The server is back already, but the game starts anew only through this button.
  TheScreens().GetStateInstance<GenericPopupState>(true)->connector()->acceptButton->Press();
  start.Play(4);
  REQUIRE(TheScreens().currentState());
  CHECK(TheScreens().currentState()->GetType().name == "MainHubState");
  CHECK(ear.Count(R"(ReconnectNotification {"errorType":"Restarted")") == 1);
  CHECK(start.loop.app().logger->TakeErrors().empty());
}

TEST_CASE("the log shows what is said, but nothing that opens an account") {
  Garden garden;
  const std::string credential = garden.app.preferences().GetString("player auth id");
  // A short credential might turn up in the log by chance, and the last check would mean nothing.
  REQUIRE(credential.size() > 20);
  std::string log;
  const auto listening =
      garden.app.logger->Listen([&](const LogEntry& entry) { log += entry.message + "\n"; });
  Network().logMessages = true;
  // The first login was over before anyone listened. The broken line makes the game log in again,
  // now with its messages in the log.
  garden.server.Stop();
  garden.app.Play(8);
  garden.server.Start();
  garden.app.Play(20);
  CHECK(log.find("LoginRequest {\"id\":\"***\"") != log.npos);
  CHECK(log.find(" curreqnum: ") != log.npos);
  CHECK(log.find(credential) == log.npos);
}

// Parts are compared as numbers, so 1.9 is older than 1.10 although its text sorts later. The
// first difference decides, as with 2 against 1.999. When one version ends first, as 1.106 does
// before 1.106.3, the rest is ignored and the two are equal, and so is whatever has no number to
// compare.
TEST_CASE("versions are compared by their numbers, as far as both have some") {
  const struct {
    const char *a, *b;
    int result;
  } cases[] = {{"1.107", "1.106", 1}, {"1.9", "1.10", -1}, {"2", "1.999", 1},
      {"1.106", "1.106.3", 0}, {"soon", "1.106", 0}, {"", "1.106", 0}};
  TestLog log;
  for (const auto& [a, b, result] : cases) {
    CAPTURE(a);
    CHECK(NetworkManager::CompareVersions(a, b) == result);
  }
}
