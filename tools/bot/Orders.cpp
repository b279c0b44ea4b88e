#include <algorithm>
#include <cstdio>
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

constexpr int gamesOfASeed = 32;
constexpr size_t levelsOfAStage = 10;

using Games = std::map<int, std::vector<bool>>;  // by seed: which were won

// What players meet on the way, ten levels after ten.
struct Stage {
  int games = 0, won = 0, difficulties = 0;

  void Add(const Stage& other) {
    games += other.games;
    won += other.won;
    difficulties += other.difficulties;
  }
};

struct Way {
  std::vector<Stage> stages;
  int longestRow = 0;  // of losses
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
      for (int run = firstFreshRun; won.size() < gamesOfASeed; ++run) {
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
  Way way{.stages = std::vector<Stage>((levels.size() - 1) / levelsOfAStage + 1)};
  int lostInARow = 0;
  for (size_t level = 0; level < levels.size();) {
    TheLevel().levelProgress = static_cast<int>(level);
    const std::vector<bool>& played = games[level].at(difficulty.GetLevelSeed(levels[level]));
    const bool isWon = played[App::State<Random>().Below(gamesOfASeed)];
    difficulty.AddToGamesPlayed();
    results.erase(results.begin());
    results.push_back(isWon);
    difficulty.TryAddWinLoseEvent(results);

    way.stages[level / levelsOfAStage].Add({1, isWon, difficulty.currentDifficulty});
    lostInARow = isWon ? 0 : lostInARow + 1;
    way.longestRow = std::max(way.longestRow, lostInARow);
    if (isWon) ++level;
  }
  return way;
}

void Print(const std::vector<Way>& ways, size_t levels) {
  std::puts("Levels up to   percent won   difficulty");
  for (size_t i = 0; i < ways[0].stages.size(); ++i) {
    Stage all;
    for (const Way& way : ways) all.Add(way.stages[i]);
    std::printf("%12zu%14.0f%13.1f\n", std::min(levels, (i + 1) * levelsOfAStage),
        100.0 * all.won / all.games, 1.0 * all.difficulties / all.games);
  }
  std::puts("Longest row of losses   players");
  std::map<int, int> rows;
  for (const Way& way : ways) ++rows[way.longestRow];
  for (const auto& [row, players] : rows) std::printf("%21d%10d\n", row, players);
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
    App::State<Random>() = Random(player);  // the same way each time
    ways[player] = GoThrough(levels, games);
  });
  Print(ways, levels.size());
  return 0;
}
