/*
 * Walks into a level's pause and out of it again, and checks what stands still and what goes on.
 * Each case begins in the pause, presses buttons by name, and then compares the state shown, the
 * time scale, the input block and a pile of cards. Giving up leads through the purse when it holds
 * something, and straight to the lost level when it is empty.
 */
#include "engine/Text.h"
#include "framework/TimeScaleHelper.h"
#include "game/Game.h"
#include "player/Purse.h"
#include "screens/StateMachineManager.h"

namespace {

struct PausedGame : Game {
  PausedGame() : Game({.board = "8C under 7D, 9S", .talon = "KD 2C 6H"}) {
    Press("Pause").Wait(0.5);
    REQUIRE(Place() == "LevelSettingsState");
  }

  std::string Place() const { return std::string(TheScreens().currentState()->GetType().name); }
  PausedGame& Choose(const std::string& button) {
    Press(button).Wait(1);
    return *this;
  }
  bool Runs() {
    return TimeScaleHelper::value() == 1 && manager().inputBlock() == BlockInputType::None;
  }
};

}  // namespace

TEST_CASE("time and cards stand still in a pause, and go on whatever way leads out of it") {
  for (const std::string way : {"Close", "Return", "Help Close", "Store Close"}) {
    CAPTURE(way);
    PausedGame game;
    CHECK(TimeScaleHelper::value() == 0);
    CHECK(game.manager().CheckIfInputIsBlocked(BlockInputType::All));

    // "Help Close" is cut at 4 into "Help" and "Close". "Close" has no blank, so substr up to npos
    // takes the whole word, and the second press is left out.
    const size_t blank = way.find(' ');
    game.Choose(way.substr(0, blank));
    if (blank != way.npos) game.Choose(way.substr(blank + 1));
    CHECK(game.Place() == "MinigameState");
    CHECK(game.Runs());
    game.Tap("7D").Wait(1);
    CHECK(game.Pile() == "6H 7D");
  }
}

TEST_CASE("who gives up a level is told what that costs, and may play on") {
  PausedGame game;
  game.manager().purse()->AddItems(1250);
  game.Choose("Quit");
  CHECK(game.Place() == "PurseState");
  CHECK(FindObject("Counter")->Get<Text>().GetText() == "1,250");
  CHECK_FALSE(game.Runs());

  game.Choose("Accept");
  CHECK(game.Place() == "MinigameState");
  CHECK(game.Runs());

  // Accept went on with the level, so it must be paused once more before Decline can end it.
  game.Choose("Pause").Choose("Quit").Choose("Decline").Wait(3);
  CHECK(game.Place() == "LoseGameState");
  game.Choose("Again").Wait(6);
  CHECK(game.Place() == "MinigameState");
  CHECK(game.Runs());
}

TEST_CASE("who has nothing to lose gives up at once") {
  PausedGame game;
  game.Choose("Quit").Wait(3);
  CHECK(game.Place() == "LoseGameState");
  CHECK(game.Runs());
}
