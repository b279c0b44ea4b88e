// Plays levels at any pace, with tools, and with moves taken back, and tells where the table was out
// of order afterwards: stress-levels [--seeds N] [LEVEL…], without names all of them.

#include <atomic>
#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include "PlayedLevels.h"
#include "game/RestlessPlayer.h"

namespace {

std::vector<std::string> AllLevels() {
  std::vector<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator(CONTENT_FOLDER "/levels")) {
    if (file.path().extension() == ".json") names.push_back(file.path().stem());
  }
  std::ranges::sort(names);
  return names;
}

// How often something went wrong.
int PlayLevel(App& app, const std::string& level, int seeds) {
  int wins = 0, problems = 0, seed = 0;
  while (seed < seeds) {
    try {
      RestlessPlayer player(app, level);
      while (seed < seeds && player.wins == 0) {
        const std::string problem = player.Play(++seed);
        if (problem.empty()) continue;
        ++problems;
        std::printf("%s, seed %d: %s\n", level.c_str(), seed, problem.c_str());
      }
      wins += player.wins;
    } catch (const std::exception& error) {
      ++problems;
      std::printf("%s, seed %d: %s\n", level.c_str(), seed++, error.what());
    }
  }
  std::printf("%s: %d of %d won\n", level.c_str(), wins, seeds);
  return problems;
}

}  // namespace

int main(int count, char** arguments) {
  int seeds = 100;
  std::vector<std::string> levels;
  for (int i = 1; i < count; ++i) {
    const std::string word = arguments[i];
    if (word == "--seeds" && i + 1 < count) {
      seeds = std::stoi(arguments[++i]);
    } else {
      levels.push_back(word);
    }
  }
  if (levels.empty()) levels = AllLevels();

  std::atomic<int> problems = 0;
  PlayLevels(levels, [&](App& app, size_t, const std::string& level) {
    problems += PlayLevel(app, level, seeds);
  });
  return problems ? 1 : 0;
}
