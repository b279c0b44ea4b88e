/*
 * Starts the game with a deep link and checks that the link has its effect once. The link is saved
 * while the app is being built, the loop then runs frame by frame, and the lines of the server's
 * log are counted as proof of what arrived. The survey is played through the garden instead, where
 * its reward is claimed and the coins are compared. The last case encrypts a text and reads it
 * back with the right key and with a wrong one.
 */
#include <fmt/format.h>

#include "engine/Preferences.h"
#include "engine/Scenes.h"
#include "game/Garden.h"
#include "screens/StateMachineManager.h"
#include "screens/UIConnectedState.h"
#include "server/subjects/PartnerSurvey.h"
#include "services/DeepLinkManager.h"
#include "services/TwelveTraitsManager.h"

namespace {

// A game that was started with a link.
struct Linked {
  explicit Linked(const std::string& link)
      : server(content.server), loop([&, link](Legacy legacy) {
          // The loop may call this again for a restart. A legacy, or a report already heard, then
          // keeps the link from being saved a second time, so a second report would be the game's
          // own doing.
          const bool isFirstStart = legacy.empty() && reports == 0;
          auto app = std::make_unique<App>(
              Files(server.PlayerFolder(), content.ForGame()), std::move(legacy));
          server.log = [this](const std::string& line) {
            for (const char* report :
                {"> Traits12Done", R"(> ViralRegistrationNotification {"senderId":42})"})
              reports += line.find(report) != line.npos;
          };
          server.Serve();
          App::State<Scenes>().Load("Initial");
          if (isFirstStart) DeepLinkManager::SaveDeeplink(link);
          return app;
        }) {}

  void Play(double seconds) {
    for (; seconds > 0; seconds -= 1 / 60.0) loop.Advance(1 / 60.0);
  }

  int reports = 0;  // that the server has heard
  // Members are built in this order: the server takes its part from the content, and the loop's
  // function uses both, so the loop stays last.
  TestContent content{{}};
  SoloServer server;
  AppLoop loop;
};

}  // namespace

TEST_CASE("a link acts once, as soon as the player is there") {
  Linked game("solitaire://t12x");
  game.Play(3);
  CHECK(game.reports == 1);
  game.loop.app().Restart();
  game.Play(3);
  CHECK(game.reports == 1);

  DeepLinkManager::SaveDeeplink("solitaire://nowhere");
  DeepLinkManager::SaveDeeplink("solitaire://t12");
  game.Play(1);
  CHECK(game.reports == 2);
}

TEST_CASE("the server hears once who has brought a new player") {
  Linked game("solitaire://invite?playerId=42");
  game.Play(3);
  CHECK(game.reports == 1);
  DeepLinkManager::SaveDeeplink("solitaire://invite?playerId=42");
  game.Play(1);
  CHECK(game.reports == 1);
}

TEST_CASE("who has taken the partner's survey is paid once") {
  GardenLoop game;
  TakePresents(game.server);
  game.Restart();
  game.Play(1);
  game.loop.app().preferences().SetInt("t12.reward", 500);
  DeepLinkManager::SaveDeeplink("solitaire://t12");
  game.Play(1);
  CHECK(game.Place() == "MainHubState");

  game.server.server().LetHappen(1, SurveyIsTaken);
  // Two links in a row after the survey may still lead to one reward: a second payment of 500
  // would make 4000 coins of the 3500 below.
  for (int times = 0; times < 2; ++times) DeepLinkManager::SaveDeeplink("solitaire://t12");
  game.Play(1);
  REQUIRE(game.Place() == "TwelveTraitsRewardState");
  game.Screen().Perform("Claim");
  game.Play(2);
  CHECK(game.Place() == "MainHubState");
  CHECK(Manager::Get<CurrencyManager>()->coinsAmount == 3500);
}

TEST_CASE("the partner reads who takes the survey, and nobody else does") {
  const std::string key = "0123456789abcdef0123456789abcdef";
  const std::string encrypted = TwelveTraitsManager::Encrypt("who plays", key);
  std::string digits;
  for (const unsigned char byte : encrypted) digits += fmt::format("{:02X}", byte);
  CHECK(Decipher(digits, key) == "who plays");
  // This key has 32 characters like the right one, so the empty answer is due to its letters and
  // not to its length.
  CHECK(Decipher(digits, "another key that has 32 letters.") == "");
}
