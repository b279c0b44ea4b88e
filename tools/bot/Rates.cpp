/*
 * Measures how often two ways of playing win the seeds of each difficulty, and how close the lost
 * games were. Rates makes a task of each level, PlayLevel goes through the seeds of its five
 * difficulties, and PlaySeed plays each one four times for each way. Results hold counts and not
 * percentages, so they can be added up by seed, by level and for the last row, where each game
 * weighs the same. The table is printed once all tasks have ended.
 */
#include <algorithm>
#include <array>
#include <cstdio>
#include <string>
#include <vector>

#include "Commands.h"
#include "Games.h"
#include "engine/App.h"
#include "engine/Content.h"
#include "game/BoardCard.h"
#include "levels/deal/DifficultyRules.h"
#include "mechanics/Reward.h"
#include "model/DifficultyModule.h"
#include "model/ModelManager.h"
#include "solo/HastyPlayer.h"

namespace {

constexpr int difficulties = 5;
constexpr int gamesOfASeed = 4;
constexpr int boughtCards = 5;

// How one of the players fares at one difficulty.
struct Result {
  int games = 0, won = 0;
  int nearlyWon = 0;      // lost with one to three cards left
  int wonAfterwards = 0;  // lost, and won with five more cards for the talon

  void Add(const Result& other) {
    games += other.games;
    won += other.won;
    nearlyWon += other.nearlyWon;
    wonAfterwards += other.wonAfterwards;
  }
  // Rounds to the nearest: 2 of 3 is (200 + 1) / 3 = 67. Without games, as when a difficulty has
  // no seeds, it is 0.
  int Percent(int part) const { return games ? (100 * part + games / 2) / games : 0; }
};

struct LevelResult {
  std::string name;
  std::array<Result, difficulties> hasty, careful;
};

Result PlaySeed(HastyPlayer& player, int seed) {
  Result result;
  for (int run = firstFreshRun; run < firstFreshRun + gamesOfASeed; ++run) {
    player.StartAgain(seed);
    ++result.games;
    if (player.PlayToEnd(run)) {
      ++result.won;
      continue;
    }
    // Has to be counted before the game goes on below, which changes the board.
    if (player.game.boardCards.size() <= 3) ++result.nearlyWon;
    // The same lost game goes on with more cards. A win from here counts as wonAfterwards alone,
    // and the game stays a lost one in `won`.
    App::State<Content>().Get<Reward>("rewards/ExtraCards").ClaimReward(boughtCards, false);
    player.game.SetGameFinished(false);
    if (player.PlayToEnd(run)) ++result.wonAfterwards;
  }
  return result;
}

// ---- Levels

void PlayLevel(App& app, LevelResult& level) {
  HastyPlayer player(app, level.name);
  const DifficultyModule& model = *ModelManager::GetModule<DifficultyModule>();
  for (int difficulty = 0; difficulty < difficulties; ++difficulty) {
    // The model counts difficulties from 1, the arrays from 0.
    for (const int seed : SplitNumbers(model.GetSeeds(difficulty + 1, level.name))) {
      player.PlayLike("bot/Hasty");
      level.hasty[difficulty].Add(PlaySeed(player, seed));
      player.PlayLike("bot/Careful");
      level.careful[difficulty].Add(PlaySeed(player, seed));
    }
  }
}

void Print(const LevelResult& level) {
  std::printf("%-20s", level.name.c_str());
  for (const auto* results : {&level.hasty, &level.careful}) {
    for (const Result& result : *results) std::printf("%5d", result.Percent(result.won));
    std::printf("   ");
  }
  Result all;
  for (const Result& result : level.hasty) all.Add(result);
  // Makes the lost games the whole of which Percent takes a part: of 20 games with 12 won, 8
  // remain, and 2 nearly won are 25 percent. Only the player who takes any card is counted here.
  all.games -= all.won;  // of those that were lost
  std::printf("%7d%8d\n", all.Percent(all.nearlyWon), all.Percent(all.wonAfterwards));
}

}  // namespace

// Plays each level with the seeds of its difficulties, like somebody who takes any card that fits,
// and like somebody who looks ahead.
int Rates(const Arguments& arguments) {
  const std::vector<std::string> order = OrderOfLevels();
  const std::vector<std::string> levels = ChosenLevels(arguments.words, order);
  std::vector<LevelResult> results(levels.size());
  OnAllCores(levels.size(), [&](App& app, size_t task) {
    // The place among all levels, not among the chosen ones. It is always found, since
    // ChosenLevels has checked the names against the same order.
    const auto place = std::ranges::find(order, levels[task]) - order.begin();
    TheLevel().levelProgress = static_cast<int>(place);  // the deal's settings go by it
    results[task].name = levels[task];
    PlayLevel(app, results[task]);
  });

  std::puts("Percent won by who      takes any card            looks ahead             when lost:");
  std::puts(
      "at difficulty           1    2    3    4    5        1    2    3    4    5   nearly  5 "
      "more");
  LevelResult all{"all"};
  for (const LevelResult& level : results) {
    Print(level);
    for (int i = 0; i < difficulties; ++i) {
      all.hasty[i].Add(level.hasty[i]);
      all.careful[i].Add(level.careful[i]);
    }
  }
  Print(all);
  return 0;
}
