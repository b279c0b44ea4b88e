#include "game/Game.h"

namespace {

// The Eight lies under the Seven.
const LevelText smallLevel{.board = "8C under 7D, 9S", .talon = "KD 2C 6H"};

}  // namespace

TEST_CASE("a level is dealt, and won by its cards alone") {
  Game game(smallLevel);
  CHECK(game.Pile() == "6H");
  CHECK(game.Talon() == "KD 2C");
  CHECK(game.IsFaceDown("8C"));
  CHECK_FALSE(game.IsFaceDown("7D"));
  CHECK_FALSE(game.IsFaceDown("9S"));
}
