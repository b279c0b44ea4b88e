/*
 * Simulates many players who go through the levels in order, and prints how often they win and how
 * difficult their games are. Orders first has each level's seeds played 32 times each, on all
 * cores. After that the simulated players only draw their results from those runs, so many of them
 * cost little. GoThrough lets the game's own DifficultyManager choose the seeds and tells it each
 * result before it asks for the next seed. Every task writes to its own place in a vector, so no
 * locks are needed.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>
#include <vector>

#include "Commands.h"
#include "Games.h"
#include "engine/App.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "levels/DifficultyManager.h"
#include "levels/deal/DifficultyRules.h"
#include "model/DifficultyModule.h"
#include "model/ModelManager.h"
#include "solo/HastyPlayer.h"

namespace {

constexpr int gamesToDrawFrom = 32;
constexpr size_t levelsOfAStage = 10;
constexpr int longRow = 3;  // longer ones count as that

using Games = std::map<int, std::vector<bool>>;  // by seed: which were won

// `difficulties` is a sum, which becomes an average only when printed: 3, 3 and 4 in three games
// give 3.3.
struct Tally {
  int games = 0, won = 0, difficulties = 0;

  void Add(const Tally& other) {
    games += other.games;
    won += other.won;
    difficulties += other.difficulties;
  }
};

struct Way {
  std::vector<Tally> stages;  // ten levels after ten
  int longestRow = 0;         // of losses

  // From level 21 on: after so many wins in a row, or losses, which count below 0.
  std::map<int, Tally> after;
};

Games PlaySeeds(App& app, const std::string& level, const std::string& botConfig) {
  HastyPlayer player(app, level);
  player.PlayLike(botConfig);
  Games games;
  for (int difficulty = 1; difficulty <= 5; ++difficulty) {
    const std::string seeds =
        ModelManager::GetModule<DifficultyModule>()->GetSeeds(difficulty, level);
    for (const int seed : SplitNumbers(seeds)) {
      std::vector<bool>& won = games[seed];
      // Plays runs 1000 to 1031. A seed that an earlier difficulty has had is full already, and
      // isn't played again.
      for (int run = firstFreshRun; won.size() < gamesToDrawFrom; ++run) {
        player.StartAgain(seed);
        won.push_back(player.PlayToEnd(run));
      }
    }
  }
  return games;
}

// The game chooses each seed, as it does for a player who fares like this one. A lost level is
// played again.
Way GoThrough(const std::vector<std::string>& levels, const std::vector<Games>& games) {
  App::Current().preferences().DeleteAll();  // nobody has played before him
  DifficultyManager& difficulty = *Manager::Get<DifficultyManager>();
  difficulty.SetDifficulty(
      ModelManager::GetModule<DifficultyModule>()->GetStartingDifficulty(), "[]");
  std::vector<bool> results(5);
  // Rounds up: 60 levels make 6 stages, and 61 make 7. There must be at least one level, or the
  // subtraction would wrap around.
  Way way{.stages = std::vector<Tally>((levels.size() - 1) / levelsOfAStage + 1)};
  int row = 0;  // of wins, or of losses below 0
  for (size_t level = 0; level < levels.size();) {
    TheLevel().levelProgress = static_cast<int>(level);
    difficulty.SetDifficultySelectionType(TheLevel().levelProgress);
    // `at` throws when the game chooses a seed that PlaySeeds hasn't played.
    const std::vector<bool>& played = games[level].at(difficulty.GetLevelSeed(levels[level]));
    const bool isWon = played[App::State<Random>().Below(gamesToDrawFrom)];
    difficulty.AddToGamesPlayed();
    // Always the last five results, the newest at the end. A new player begins with five losses.
    results.erase(results.begin());
    results.push_back(isWon);
    difficulty.TryAddWinLoseEvent(results);

    const Tally game{1, isWon, difficulty.currentDifficulty};
    way.stages[level / levelsOfAStage].Add(game);
    // `row` doesn't count this game yet, so the tally tells how the game after such a row went.
    // Five losses in a row count under -3.
    if (level >= 2 * levelsOfAStage) way.after[std::clamp(row, -longRow, longRow)].Add(game);
    // A change of luck starts anew: after 2 wins, another win makes 3, and a loss makes -1.
    row = isWon ? std::max(row, 0) + 1 : std::min(row, 0) - 1;
    way.longestRow = std::max(way.longestRow, -row);
    if (isWon) ++level;
  }
  return way;
}

// No tally here is without games: each stage has a level that was played until it was won, and a
// row is only entered together with a game.
void Print(const std::string& what, const Tally& tally) {
  std::printf("%-20s%8.0f%13.1f\n", what.c_str(), 100.0 * tally.won / tally.games,
      1.0 * tally.difficulties / tally.games);
}

void Print(const std::vector<Way>& ways, size_t levels) {
  std::vector<Tally> stages(ways[0].stages.size());
  std::map<int, Tally> after;
  std::map<int, int> longestRows;
  for (const Way& way : ways) {
    for (size_t i = 0; i < stages.size(); ++i) stages[i].Add(way.stages[i]);
    for (const auto& [row, tally] : way.after) after[row].Add(tally);
    ++longestRows[way.longestRow];
  }

  std::puts("                 percent won   difficulty");
  for (size_t i = 0; i < stages.size(); ++i) {
    // The last stage may be shorter: with 25 levels it is "levels up to 25".
    Print(fmt::format("levels up to {}", std::min(levels, (i + 1) * levelsOfAStage)), stages[i]);
  }
  for (const auto& [row, tally] : after) {
    Print(fmt::format("after {} {}", std::abs(row), row < 0 ? "lost" : "won"), tally);
  }
  for (const auto& [row, players] : longestRows) {
    std::printf("%d players lose at most %d in a row\n", players, row);
  }
}

}  // namespace

int Orders(const Arguments& arguments) {
  std::vector<std::string> levels = OrderOfLevels();
  levels.resize(std::clamp<size_t>(arguments.Number("levels", 60), 1, levels.size()));
  std::vector<Games> games(levels.size());
  OnAllCores(levels.size(), [&](App& app, size_t number) {
    TheLevel().levelProgress = static_cast<int>(number);  // the deal's settings go by it
    games[number] = PlaySeeds(app, levels[number], arguments.Text("like", "bot/Hasty"));
  });

  std::vector<Way> ways(std::max(1, arguments.Number("players", 1000)));
  OnAllCores(ways.size(), [&](App&, size_t player) {
    // Seeded by the player's number, so it doesn't matter which thread he comes to, or who was
    // there before him.
    App::State<Random>() = Random(player);  // the same way each time
    ways[player] = GoThrough(levels, games);
  });
  Print(ways, levels.size());
  return 0;
}
