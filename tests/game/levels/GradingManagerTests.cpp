/*
 * Checks the points and stars of a game by playing small boards and then asking the grading
 * manager. Game lays the named cards and plays the moves, and each test fetches the manager once
 * its Game stands. Points are read after taps, draws and undos, stars before and after something
 * was earned.
 */
#include "levels/GradingManager.h"

#include "game/Game.h"
#include "game/MinigameState.h"
#include "mechanics/Reward.h"
#include "player/TutorialProgress.h"

TEST_CASE("each card in a row earns one point more, and an undo takes it back") {
  Game game({.board = "7D, 8C, 10S, 2H", .talon = "KD 9H 6H", .undos = 2});
  const GradingManager& grading = *Manager::Get<GradingManager>();
  // The talon is used up from its right end: the 6H lies open first, so 7D and then 8C fit.
  // Drawing the 9H ends the row, and the 10S counts 1 again.
  game.Tap("7D").Wait(1).Tap("8C").Wait(1);
  CHECK(grading.currentPoints() == 1 + 2);
  game.Draw().Wait(1).Tap("10S").Wait(1);
  CHECK(grading.currentPoints() == 1 + 2 + 1);

  game.Undo().Wait(1);
  CHECK(grading.currentPoints() == 1 + 2);
  game.Undo().Wait(1).Tap("10S").Wait(1);  // it doesn't fit on the Eight
  CHECK(grading.currentPoints() == 1 + 2);
}

TEST_CASE("an undo brings back the points of before, whatever its move has done") {
  const auto takeEight = [](Game& game) { game.Tap("8C"); };
  const auto blow = [](Game&) {
    App::State<Content>().Get<Reward>("rewards/Wind").ClaimReward(1, false);
  };
  const struct {
    const char* board;
    std::vector<std::string> pieces;
    std::function<void(Game&)> move;
  } cases[] = {
      {"7D, ~8C, 10S, 2H", {}, takeEight},  // only its vine is cut
      {"7D, 8C, 10S, 2H", {"rope 8C 2H"}, takeEight},
      {"7D, 8C, 10S, 2H under 3H", {}, blow},
  };
  for (const auto& [board, pieces, move] : cases) {
    CAPTURE(std::string(board));
    Game game({.board = board, .talon = "KD 9H 6H", .undos = 2, .pieces = pieces});
    const GradingManager& grading = *Manager::Get<GradingManager>();
    game.Tap("7D").Wait(1);
    move(game);
    // Six seconds let the move run its course before it is undone. The 1 that is left is the point
    // for the 7D.
    game.Wait(6).Undo().Wait(1);
    CHECK(grading.currentPoints() == 1);
  }
}

TEST_CASE("beginners win three stars, later every star but the first is earned") {
  // The limit lies between a progress of 14 and 15, so both sides of it are tried.
  const std::pair<int, int> starsByProgress[] = {{14, 3}, {15, 1}};
  for (const auto& [progress, stars] : starsByProgress) {
    CAPTURE(progress);
    Game game({.board = "7D, 8C, 10S, 2H, 3H, 4H, 5H", .talon = "KD 9H 6H", .progress = progress});
    GradingManager& grading = *Manager::Get<GradingManager>();
    CHECK(grading.GetHowManyStars() == 0);
    grading.AddTaloonCardsBonus(1);
    CHECK(grading.GetHowManyStars() == stars);
  }
}

TEST_CASE("a new player has three stars for each win until he is shown how to earn them") {
  Game game({.board = "7D, 8C, 10S, 2H, 3H, 4H, 5H", .talon = "KD 9H 6H", .progress = 1});
  const GradingManager& grading = *Manager::Get<GradingManager>();
  CHECK(grading.GetHowManyStars() == 0);

  // With this flag set before the start, a single card is enough for three stars.
  App::State<TutorialProgress>().isTeaching = true;
  game.Start().Tap("7D").Wait(1);
  CHECK(grading.GetHowManyStars() == 3);
}
