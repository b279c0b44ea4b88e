/*
 * Plays a range of seeds of each chosen level, with the levels spread over all cores. Problems are
 * printed at once and added up in an atomic counter, which decides what the program returns.
 */
#include <atomic>
#include <cstdio>

#include "Commands.h"
#include "Games.h"
#include "RestlessPlayer.h"

namespace {

// How often something went wrong.
int PlayLevel(App& app, const std::string& level, int first, int seeds) {
  int wins = 0, problems = 0;
  // `seed` lives outside both loops, so a new player goes on where the last one left or failed.
  for (int seed = first; seed < first + seeds;) {
    try {
      RestlessPlayer player(app, level);
      for (; seed < first + seeds && !player.hasLeft; ++seed) {
        const std::string problem = player.Play(seed);
        if (problem.empty()) continue;
        ++problems;
        std::printf("%s, seed %d: %s\n", level.c_str(), seed, problem.c_str());
      }
      wins += player.wins;
    } catch (const std::exception& error) {
      ++problems;
      // The seed that threw is passed over here; without the ++ it would be tried again for ever.
      std::printf("%s, seed %d: %s\n", level.c_str(), seed++, error.what());
    }
  }
  std::printf("%s: %d of %d won\n", level.c_str(), wins, seeds);
  return problems;
}

}  // namespace

int Explore(const Arguments& arguments) {
  const std::vector<std::string> levels = ChosenLevels(arguments.words, AllLevels());
  std::atomic<int> problems = 0;
  OnAllCores(levels.size(), [&](App& app, size_t task) {
    problems +=
        PlayLevel(app, levels[task], arguments.Number("first", 1), arguments.Number("seeds", 100));
  });
  return problems ? 1 : 0;
}
