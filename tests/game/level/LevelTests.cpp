/*
 * Plays whole levels on tables of a few cards and checks the bookkeeping: moves, coins, undo,
 * streaks and whether the result counts as won or lost. Cards are tapped by their faces, with
 * pauses where one movement should end before the next begins, and without them where the overlap
 * is the point. The coins of the cards are counted during play and reach the player's balance when
 * the level ends.
 */
#include <algorithm>

#include "game/Game.h"
#include "game/LoseGameState.h"
#include "game/MinigameResultController.h"
#include "game/WinGameState.h"
#include "mechanics/StreakManager.h"
#include "player/CurrencyManager.h"
#include "screens/StateMachineManager.h"

namespace {

// The Eight lies under the Seven.
const LevelText smallLevel{.board = "8C under 7D, 9S", .talon = "KD 2C 6H"};

// How often the player has won lately, and how many results of this game were booked.
int Wins(Game& game) {
  return std::ranges::count(game.manager().minigameResultController().playerResults, true);
}

}  // namespace

TEST_CASE("a level is dealt, played and won, and pays its cards and the rest of the talon") {
  for (const bool isDoubled : {false, true}) {
    CAPTURE(isDoubled);
    Game game(smallLevel);
    Manager::Get<StreakManager>()->areStreaksEnebled = false;  // their coins come by chance
    CHECK(game.Pile() == "6H");
    CHECK(game.Talon() == "KD 2C");
    CHECK(game.IsFaceDown("8C"));
    CHECK_FALSE(game.IsFaceDown("7D"));
    CHECK_FALSE(game.IsFaceDown("9S"));
    CHECK_FALSE(game.CanUndo());

    const int coins = Coins();
    game.manager().SetDoubleCurrency(isDoubled);
    game.Tap("7D").Wait(1).Tap("8C").Wait(1).Tap("9S");
    // Board cards are numbered in the order of the text: 8C is 0, 7D is 1 and 9S is 2. An undo is
    // written as U.
    CHECK(game.Moves() == "3,1,0,2,");
    CHECK(game.CardCoins() == 10 + 15 + 20);
    CHECK(Coins() == coins);

    game.WaitUntil([&] { return Coins() != coins; });
    // The cards give 45, the two left in the talon 20 and 30: 95 in all, or 190 when doubled.
    CHECK(Coins() - coins == (45 + 20 + 30) * (isDoubled ? 2 : 1));
    game.WaitFor<WinGameState>();
    CHECK(Wins(game) == 1);
  }
}

TEST_CASE("a card taken again after an undo pays again, and more") {
  Game game(smallLevel);
  game.Tap("7D").Wait(1);
  CHECK_FALSE(game.IsFaceDown("8C"));
  game.Undo().Wait(1);
  CHECK(game.IsFaceDown("8C"));
  game.Tap("7D").Wait(1);
  CHECK(game.Moves() == "3,1,U,1,");
  // The undo doesn't take the first 10 back, and the second taking pays as the next step, 15.
  CHECK(game.CardCoins() == 10 + 15);
}

TEST_CASE("cards that are taken back in flight leave nothing locked") {
  Game game({.board = "8C under 7D, 9S", .talon = "KD 2C 6H", .undos = 20});
  game.Tap("7D").Wait(1);
  for (int i = 0; i < 20; ++i) {
    // The undo comes a tenth of a second after the tap, while the card is on its way to the pile.
    game.Tap("8C").Wait(0.1).Undo();
    CHECK(game.Pile() == "6H 7D");
    // Waits 0, 0.2 and 0.4 seconds in turn, so the next tap meets the returning card at different
    // points.
    game.Wait(i % 3 * 0.2);
  }
  game.Wait(1).Tap("8C").Wait(1).Tap("9S");
  game.WaitFor<WinGameState>();
}

TEST_CASE("a level is given up at its end, unless it has just been won") {
  for (const bool isWon : {false, true}) {
    CAPTURE(isWon);
    Game game({.board = "8C, 7D", .talon = "6H"});
    const int coins = Coins();
    game.Tap("7D").Wait(3);  // the talon is empty: the panel with the way out has come up
    // The 8C fits the 7D and is the last card, so the level is already won when the End button is
    // pressed in the same moment.
    if (isWon) game.Tap("8C");
    game.Press("End");
    if (isWon) {
      game.WaitFor<WinGameState>();
    } else {
      game.WaitFor<LoseGameState>();
      CHECK(Coins() == coins + 10);
    }
    CHECK(Wins(game) == isWon);
  }
}

TEST_CASE("a streak of both colours makes the next one longer, one of a single colour doesn't") {
  const struct {
    std::string cards[3];
    int nextLength;
  } cases[] = {{{"7D", "8C", "9H"}, 4}, {{"7D", "8H", "9D"}, 3}};
  for (const auto& [cards, nextLength] : cases) {
    CAPTURE(nextLength);
    // The black 2S stays on the board, so that the third card of the streak doesn't end the level.
    Game game({.board = cards[0] + ", " + cards[1] + ", " + cards[2] + ", 2S", .talon = "KD 6H"});
    const StreakManager& streaks = *Manager::Get<StreakManager>();
    CHECK(streaks.currentMaxStreak == 3);
    for (const std::string& card : cards) game.Tap(card).Wait(1);
    // 7D, 8C, 9H mix red and black and raise the length from 3 to 4; 7D, 8H, 9D are all red and
    // leave it at 3.
    CHECK(streaks.currentMaxStreak == nextLength);
  }
}
