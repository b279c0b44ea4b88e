/*
 * Checks when the game offers an update and when it asks for a rating. The tests about updates
 * change the version entry in the server's settings and look at which screen the start ends on.
 * Those about ratings set the player's progress, report results to the manager and ask whether the
 * popup is due. That question has an effect: each time the answer is yes, it counts as one
 * showing.
 */
#include "player/GameplayManager.h"

#include "engine/Scenes.h"
#include "game/Visitor.h"
#include "screens/GenericPopupState.h"

namespace {

GameplayManager& Gameplay() { return *Manager::Get<GameplayManager>(); }

// What the server says about versions, in the middle of its settings.
TestContent::Texts ServerWith(const std::string& version) {
  // The usual entry must stand in server.json exactly as written here. If its wording changes
  // there, find fails and replace throws, so every test that uses this stops.
  std::string settings = Folder(PROJECT_FOLDER "/content").Read("server.json").value();
  const std::string usual = R"("gameVersion": { "newest": "", "mustBeNewest": false })";
  settings.replace(settings.find(usual), usual.size(), R"("gameVersion": )" + version);
  return {{"server.json", settings}};
}

// Reports the wins to the manager directly, without playing a level.
void WinInARow(int wins) {
  while (wins-- > 0) Gameplay().OnLevelFinished(true);
}

}  // namespace

TEST_CASE("a newer game is offered in the garden, once") {
  Visitor visitor(ServerWith(R"({ "newest": "1.200" })"));
  CHECK(visitor.Place() == "UpdateState");
  visitor.Press("Panel/Close");
  CHECK(visitor.Place() == "MainHubState");
}

TEST_CASE("without the update that it needs, a game gets no further") {
  const TestContent content(ServerWith(R"({ "newest": "1.200", "mustBeNewest": true })"));
  SoloServer server(content.server);
  std::string heard;
  server.log = [&](const std::string& line) { heard += line + "\n"; };
  TestApp app(content.ForGame());
  server.Serve();
  App::State<Scenes>().Load("Initial");
  app.Play(5);
  CHECK(TheScreens().IsCurrentStateA<GenericPopupState>());
  CHECK(heard.find("CheckVersionRequest") != heard.npos);
  // The start must stop at the version check: a game that is too old never asks for the player's
  // data.
  CHECK(heard.find("InitRequest") == heard.npos);
}

TEST_CASE("a rating is asked for after some levels or a row of wins, and not too often") {
  Garden garden({{"model/other.json", R"({ "rateus.minimum.level.progress": 20,
      "rateus.repetition.range": 10, "rateus.repetition.treshold": 25, "rateus.consecutive.wins": 4,
      "rateus.max.repetitions": 3 })"}});
  WinLevels(19);
  WinInARow(9);
  CHECK_FALSE(Gameplay().ShouldShowRateUsPopup());  // too early, whatever was won

  WinLevels(20);
  // The defeat ends the row, so the three wins after it are one short of the four that are needed.
  // The next win completes them.
  Gameplay().OnLevelFinished(false);
  WinInARow(3);
  CHECK_FALSE(Gameplay().ShouldShowRateUsPopup());
  WinInARow(1);
  CHECK(Gameplay().ShouldShowRateUsPopup());
  Gameplay().OnNotPressedGoodRateButton();

  // He declined at level 20, and 44 is still less than 25 levels later.
  WinLevels(44);
  WinInARow(9);  // they don't count so soon after it was shown
  CHECK_FALSE(Gameplay().ShouldShowRateUsPopup());
  WinLevels(55);  // 10 + 25 levels after he declined
  // Level 55 is reached, 20 + 10 + 25. These two are the second and third showing, so the next
  // question must be refused.
  CHECK(Gameplay().ShouldShowRateUsPopup());
  CHECK(Gameplay().ShouldShowRateUsPopup());
  CHECK_FALSE(Gameplay().ShouldShowRateUsPopup());  // three times are enough
}

TEST_CASE("who has rated the game is never asked again") {
  Garden garden;
  WinLevels(100);
  CHECK(Gameplay().ShouldShowRateUsPopup());
  Gameplay().OnPressedGoodRateButton();
  CHECK_FALSE(Gameplay().ShouldShowRateUsPopup());
}
