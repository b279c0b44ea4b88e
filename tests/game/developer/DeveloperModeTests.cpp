/*
 * Drives the developers' tools from outside, mostly with a finger on a running game, and then
 * looks at the managers, the log or the screen on top. The tap code and DeveloperOn lead to the
 * tools, the settings screens write into the level's controllers, and the buttons in a level deal
 * or win it. The build flag is shared by the whole program, so PlayersBuild must go out of scope
 * before the next case runs. The last tests need less: a bare TestApp for the frame times, and
 * plain calls for the filter and the sizes.
 */
#include <optional>
#include <thread>

#include "developer/ErrorsTrackerManager.h"
#include "developer/FrameLatencyStats.h"
#include "developer/RuntimeMemoryProfiler.h"
#include "developer/TestsSuiteState.h"
#include "developer/TestsTabs.h"
#include "engine/Button.h"
#include "engine/Dropdown.h"
#include "engine/InputField.h"
#include "engine/Screen.h"
#include "framework/DeveloperModeBehaviour.h"
#include "game/Game.h"
#include "game/LoadLevelState.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "game/Visitor.h"
#include "game/WinGameState.h"
#include "levels/MinigameBotController.h"
#include "levels/deal/LevelScenarioController.h"
#include "solo/HastyPlayer.h"

namespace {

// Taps the left (L) and the right (R) half of the screen, where nothing lies.
void TapCode(Visitor& visitor, const std::string& halves) {
  // Both spots lie at 0.97 of the height and differ only in x, 0.3 or 0.7 of the width, so the
  // code works for any screen size. The only wait comes after the last tap, which keeps the taps
  // of one try close together.
  const Vec2 screen = App::State<Screen>().size;
  for (const char half : halves) {
    TestFinger{visitor.app}.Tap(screen * Vec2(half == 'L' ? 0.3f : 0.7f, 0.97f));
  }
  visitor.Wait(0.2);
}

}  // namespace

// The third case is the right code with "LR" before it. Its third tap, L, is wrong where R is due,
// but counts as the first tap of a new try, so the ten taps from there on open the suite.
TEST_CASE("ten taps open the tests suite, and time stands still until it closes") {
  const struct {
    std::string taps;
    bool isPlayersBuild, opens;
  } cases[] = {{"LRRLRLLLRR", false, true}, {"LRRLRLLLRL", false, false},
      {"LRLRRLRLLLRR", false, true},  // a wrong tap may be the first one of a new try
      {"LRRLRLLLRR", true, false}};
  for (const auto& expected : cases) {
    CAPTURE(expected.taps);
    Visitor visitor;
    // The garden starts before the build changes, so only the taps meet the players' build. Being
    // declared later, the optional is also destroyed first, and the next case starts as a debug
    // build again.
    std::optional<PlayersBuild> build;
    if (expected.isPlayersBuild) build.emplace();
    TapCode(visitor, expected.taps);
    CHECK((visitor.Place() == "TestsSuiteState") == expected.opens);
    CHECK((visitor.app.timeScale == 0) == expected.opens);
    // Called in the cases without a suite, too: hiding what never opened must leave the garden and
    // the time scale as they are.
    DeveloperModeBehaviour::get()->HideSuite();
    visitor.Wait(0.2);
    CHECK(visitor.Place() == "MainHubState");
    CHECK(visitor.app.timeScale == 1);
  }
}

TEST_CASE("in developer mode the garden's settings change the running game") {
  Visitor visitor;
  // Presents and offers would open over the garden and take the presses meant for its settings
  // button.
  TakePresents(visitor.server);
  EndOffers(visitor.server);
  int told = 0;
  DeveloperModeBehaviour& developerMode = *DeveloperModeBehaviour::get();
  // The callback hangs on a component of its own. Developer mode is switched on twice below, but
  // only the first time may tell it.
  developerMode.AddOnActivatedCallback(Action(visitor.app.Make<Component>(), [&told] { ++told; }));
  developerMode.DeveloperOn();
  visitor.Wait(0.2);
  developerMode.HideSuite();
  developerMode.DeveloperOn();
  visitor.Wait(0.2);
  developerMode.HideSuite();
  CHECK(told == 1);

  visitor.Wait().Press("Above/SettingsButton");
  REQUIRE(visitor.Place() == "DevSettingsState");
  // The field takes the number of the level to play next, while levelProgress counts the levels
  // won: 10 typed here becomes 9 below.
  visitor.At("Panel/ProgressInput").Get<InputField>().SetText("10");
  // An underscore separates the seeds, so this text becomes the list 77, 78.
  visitor.At("Panel/SeedInput").Get<InputField>().SetText("77_78");
  visitor.Press("Panel/ProgressButton").Press("Panel/DynamicOptionsButton");
  visitor.At("DynamicOptions/Panel/WinRate").Get<InputField>().SetText("37");
  visitor.Press("DynamicOptions/Panel/ApplyButton").Press("Panel/OkButton");
  CHECK(visitor.Place() == "MainHubState");
  CHECK(TheLevel().levelProgress == 9);
  CHECK(TheLevel().levelScenarioController().scenario.adhocData.winRate == 37);
  CHECK(TheLevel().minigameBotController().seedsList == std::vector{77, 78});
}

TEST_CASE("a deal that a developer tries out holds for all games that follow") {
  Visitor visitor;
  TakePresents(visitor.server);
  EndOffers(visitor.server);
  DeveloperModeBehaviour::get()->isDeveloper = true;
  const auto field = [&visitor](const std::string& name) -> InputField& {
    return visitor.At("DynamicOptions/Panel/" + name).Get<InputField>();
  };
  // Opens the level with the bot, whose constructor returns once the level is generated, and then
  // reads the planned moves without playing any. The text begins at the first T, since a streak
  // before it may have another length: BBTBBBBBTBBBBBT becomes TBBBBBTBBBBB. A plan without a T
  // would make substr throw.
  const auto plan = [&visitor](const std::string& level) {
    HastyPlayer(visitor.app, level);
    const LevelScenario& scenario = TheLevel().levelScenarioController().scenario;
    std::string text;
    for (const bool isBoardMove : scenario.currentMoves) text += isBoardMove ? 'B' : 'T';
    return text.substr(text.find('T'), 12) + (scenario.shouldWin ? " won" : " lost");
  };

  visitor.Open("DevSettingsState").Press("Panel/DynamicOptionsButton");
  for (int moves = 0; moves < 6; ++moves) {
    // The fields are numbered from 1, the loop from 0. All the weight ends up on the sixth, which
    // gives five board moves after each talon move.
    InputField& weight = field("StreakWeights/" + std::to_string(moves + 1));
    CHECK(std::stoi(weight.GetText()) > 0);  // what the next level would be dealt by
    weight.SetText(moves == 5 ? "1" : "0");
  }
  field("WinRate").SetText("0");
  visitor.Press("DynamicOptions/Panel/ApplyButton").Press("Panel/OkButton");
  // Two different levels are opened, since a deal kept for just the next one would pass the first
  // check alone.
  CHECK(plan("t1_b20") == "TBBBBBTBBBBB lost");
  CHECK(plan("t4_b24") == "TBBBBBTBBBBB lost");

  // The values that were typed in stay where they are; only the flag changes. Which plan a player
  // gets isn't fixed, so the test asks only that it differs.
  DeveloperModeBehaviour::get()->isDeveloper = false;  // as for players
  CHECK(plan("t1_b20") != "TBBBBBTBBBBB lost");
}

TEST_CASE("developers let the cards of a level fly, deal it anew and win it at once") {
  Game game({.board = "8C under 7D, 9S", .talon = "KD 2C 6H"});
  DeveloperModeBehaviour::get()->isDeveloper = true;
  // Takes a pointer to a member, so that one helper serves all the debug buttons. The connector is
  // looked up at each press, not kept from before the level was loaded again.
  const auto press = [&game](Ref<Button> MinigameStateConnector::*button) {
    TestFinger{game.app}.Tap(((*TheLevel().minigameState->connector()).*button)->Owner());
  };
  const auto isWaiting = [] {
    return TheLevel().levelGenerated && TheLevel().pile()->pilledCards.empty();
  };
  const auto isDealt = [] {
    return TheLevel().levelGenerated && !TheLevel().pile()->pilledCards.empty();
  };

  // Without this the flag of the level that is already running would still be true, and the
  // conditions above could be judged by the old deal.
  TheLevel().levelGenerated = false;
  LoadLevelState::Play(TheLevel().levelName, 21);
  // The four further seconds show that the level stays undealt until a developer presses the start
  // button.
  game.WaitUntil(isWaiting).Wait(4);
  CHECK(isWaiting());
  press(&MinigameStateConnector::startDebugButton);
  // 6H opens the pile, so 7D fits and leaves two of the three cards. The third is back after the
  // next seed, which proves a fresh deal.
  game.WaitUntil(isDealt).Wait(1).Tap("7D").Wait(1);
  CHECK(TheLevel().boardCards.size() == 2);

  press(&MinigameStateConnector::nextSeedButton);
  game.Wait(4);
  CHECK(isWaiting());
  press(&MinigameStateConnector::startDebugButton);
  game.WaitUntil(isDealt);
  CHECK(TheLevel().boardCards.size() == 3);
  press(&MinigameStateConnector::winButton);
  // Pressed right after the win, it must not deal again: the level still has to end in the win
  // screen.
  press(&MinigameStateConnector::nextSeedButton);  // too late
  game.Wait(8);
  CHECK(TheScreens().IsStateInStack(WinGameState::type));
}

TEST_CASE("developers read in the log why a tap does nothing") {
  for (const bool isDevelopers : {true, false}) {
    CAPTURE(isDevelopers);
    // Set before the game is made, so the level is also built as players get it. The game is
    // destroyed first, while the flag still holds.
    std::optional<PlayersBuild> playersBuild;
    if (!isDevelopers) playersBuild.emplace();
    Game game({.board = "8C under 7D, 9S", .talon = "KD 2C 6H"});
    std::string told;
    const auto listening = game.app.logger->Listen([&told](const LogEntry& entry) {
      // Keeps only the latest message about a tap. In the players' build it stays empty, so both
      // comparisons below come out false.
      if (entry.message.starts_with("[TAP]")) told = entry.message;
    });

    const Hold lock = TheLevel().LockInput(BlockInputType::Board);
    game.Tap("7D");
    // The text stops at the colon after the file name, because the line where the lock was taken
    // moves with each edit above it.
    const std::string refusal =
        "[TAP] Seven of Diamonds can't be played: locked by DeveloperModeTests.cpp:";
    CHECK(told.starts_with(refusal) == isDevelopers);
    game.Press("Undo");
    CHECK(told.ends_with("Minigame/Undo/Icon, a part of Undo, which is switched off") ==
          isDevelopers);
  }
}

TEST_CASE("developers read in the log what an undo takes back") {
  Game game({.board = "^KD, 7H, 2S", .talon = "KD 6H"});
  std::string told;
  const auto listening = game.app.logger->Listen([&told](const LogEntry& entry) {
    if (entry.message.ends_with("Move")) told += entry.message + "\n";
  });
  // One undo takes back two moves, the card that was played and the change of the King that went
  // with it. As the whole text is compared, a move logged by the tap itself would fail the test,
  // too.
  game.Tap("7H").Wait(1).Undo();
  CHECK(told == "[ADHOC] BoardToPileMove\n[ADHOC] ChangingCardMinigameMove\n");
}

TEST_CASE("errors of all threads are counted") {
  Garden garden;
  ErrorsTrackerManager& errors = *Manager::Get<ErrorsTrackerManager>();
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i) {
    threads.emplace_back([logger = garden.app.logger] {
      for (int k = 0; k < 250; ++k) logger->Write(LogLevel::Error, "lost");
    });
  }
  // The game runs on while the threads may still be writing. They must be joined before the errors
  // are taken, or some of the 4 * 250 could come too late to be counted.
  garden.app.Play(0.5);
  for (std::thread& thread : threads) thread.join();
  CHECK(garden.app.logger->TakeErrors().size() == 1000);
  garden.app.Play(5.1);
  CHECK(errors.ErrorsPendingToBeTracked() == 0);
}

TEST_CASE("a frame is measured from picture to picture, and drawing it once") {
  TestApp app;
  // Each picture takes at least 4 ms of real time, which both counters must contain. The limit of
  // 3.5 leaves room for rounding.
  app.draw = [] { std::this_thread::sleep_for(std::chrono::milliseconds(4)); };
  using Counter = FrameLatencyStats::Counter;
  FrameLatencyStats& measured = *FrameLatencyStats::get();
  measured.SetActiveCounters({Counter::FRAME, Counter::RENDER_WHOLE});
  for (int i = 0; i < 100; ++i) app.Advance(0.2);
  for (const Counter counter : {Counter::FRAME, Counter::RENDER_WHOLE}) {
    CHECK(measured.GetCounter(counter).averageDuration > 3.5);
  }
}

TEST_CASE("a filter of the model's values is a list of words") {
  // Blank text gives no words at all, and the spaces around a word are dropped.
  const std::pair<std::string, std::vector<std::string>> cases[] = {{"  ", {}},
      {"coins", {"coins"}}, {"coins; level; ", {"coins", "level", "Blafoihoaf1284ulkndsgno"}}};
  for (const auto& [text, words] : cases) CHECK(SplitFilter(text) == words);
}

TEST_CASE("sizes are told in the unit that fits") {
  // A size moves on to the next unit before it fills it: 600 / 1024 is .586, written without the
  // zero. GB is the largest unit, so 5000 of them stay GB. The shift needs 64 bits, as 5000 << 30
  // doesn't fit into 32.
  const std::pair<int64_t, std::string> cases[] = {{500, "500 B"}, {600, ".586 KB"},
      {1536, "1.5 KB"}, {3 << 20, "3 MB"}, {int64_t(5000) << 30, "5,000 GB"}};
  for (const auto& [size, text] : cases) {
    CHECK(RuntimeMemoryProfiler::GetFormatedSize(size, true) == text);
  }
  // With false it lists all units. 1536 bytes are .00146 MB, cut to .001, and too few GB for a
  // digit, so only the unit's name is left.
  CHECK(RuntimeMemoryProfiler::GetFormatedSize(1536, false) == " GB, .001 MB, 1.5 KB, 1536 B");
}
