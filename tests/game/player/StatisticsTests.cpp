/*
 * Reads the server's log to check what the game tells about a first start, a finished level,
 * opened screens and the frame rate. Reports takes over the log callback of a server and gathers
 * what follows the notification's name. It therefore has to exist before the events it should
 * catch, and a second one on the same server would replace the first.
 */
#include "engine/Preferences.h"
#include "game/Game.h"
#include "net/StatsManager.h"
#include "screens/StateMachineManager.h"

namespace {

// What the server is told under that name, a line each.
class Reports {
 public:
  Reports(SoloServer& server, const std::string& name) {
    // The callback writes through `this`, so a copy of the object would get no new lines.
    server.log = [this, mark = " > " + name + " "](const std::string& line) {
      const size_t at = line.find(mark);
      if (at != std::string::npos) text += line.substr(at + mark.size()) + "\n";
    };
  }

  std::string text;
};

}  // namespace

TEST_CASE("a new player's way into the game is reported once") {
  const PlayersBuild build;
  GardenLoop game;
  const std::string steps[] = {"PROCESSING_PLAYER_INITIALIZATION", "STARTED_PREPARING_RESOURCES",
      "START_GAME_SEQUENCE_ENABLED"};
  Reports reports(game.server, "FunnelNotification");
  game.Restart();
  CHECK(reports.text.empty());
  for (const std::string& step : steps) {
    // A 1 here marks a step as done and keeps it from being reported; deleting it makes the player
    // new for the second restart.
    CHECK(game.loop.app().preferences().GetInt(step) == 1);
    game.loop.app().preferences().DeleteKey(step);
  }

  game.Restart();
  size_t last = 0;
  for (const std::string& step : steps) {
    const size_t at = reports.text.find(step);
    REQUIRE(at != std::string::npos);
    CHECK(at >= last);
    last = at;
  }
}

TEST_CASE("a level is reported with all that happened in it") {
  const PlayersBuild build;
  Game game({.board = "8C under 7D, 9S", .talon = "KD 2C 6H 8H"});
  Reports reports(game.server, "LevelFinishedNotification");
  // 7D goes first because it lies on 8C; 9S then empties the board.
  game.Tap("7D").Tap("8C").Tap("9S").Wait(10);
  const auto says = [&](const std::string& part) {
    return reports.text.find(part) != std::string::npos;
  };
  CAPTURE(reports.text);
  for (const char* part : {"\"finishStateName\":\"Win\"", "\"boardCards\":3", "\"levelNumber\":21",
           "\"moveSequence\":\"3,1,0,2,\"", "\"talonCards\":4"}) {
    CAPTURE(part);
    CHECK(says(part));
  }
  CHECK_FALSE(says("boardCardsLeft"));  // none
}

TEST_CASE("the server hears which screens open by themselves") {
  Garden garden;
  Reports reports(garden.server, "PopupStartedNotification");
  for (const char* screen : {"SettingsState", "UpdateState", "MainHubState"}) {
    TheScreens().SetState(screen);
    garden.app.Play(0.1);
  }
  const auto hears = [&](const std::string& part) {
    return reports.text.find(part) != std::string::npos;
  };
  CAPTURE(reports.text);
  // The brace right after the name shows that `automatic` is left out here, unlike for the other
  // two.
  CHECK(hears(R"("popupName":"SettingsState"})"));
  CHECK(hears(R"("popupName":"UpdateState","automatic":true})"));
  CHECK(hears(R"("popupName":"MainHubState","automatic":true})"));
}

TEST_CASE("how fast pictures come is reported each minute, for the place where the player is") {
  Garden garden;
  Reports reports(garden.server, "FpsNotification");
  garden.app.Play(1);
  StatsManager& statistics = *Manager::Get<StatsManager>();
  statistics.Init();
  statistics.SetCurrentMode(GameMode::Shop);
  garden.app.Play(50, 1 / 20.0);
  statistics.SetCurrentMode(GameMode::MainHub);
  // On a slow machine a frame is played in several steps, and still is one picture.
  const auto playSlowly = [&garden](double seconds) {
    for (; seconds > 0; seconds -= 0.2) garden.app.Advance(0.2);
  };
  garden.server.Stop();  // what is due then waits
  // 50 + 11 seconds complete the minute while the server is away.
  playSlowly(11);
  CHECK(reports.text.empty());
  garden.server.Start();
  playSlowly(20);
  const std::string beginning = R"({"screen":"MainHub","fps":)";
  REQUIRE(reports.text.starts_with(beginning));
  // Pictures of 0.2 seconds make 5 in a second. Had the 50 seconds in the shop been counted too,
  // it would be (50 * 20 + 11 * 5) / 61, about 17.
  CHECK(std::stof(reports.text.substr(beginning.size())) == doctest::Approx(5));
  CHECK(std::ranges::count(reports.text, '\n') == 1);
}
