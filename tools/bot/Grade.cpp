#include <algorithm>
#include <cstdio>
#include <fstream>
#include <map>
#include <numeric>
#include <string>
#include <vector>

#include "Commands.h"
#include "Games.h"
#include "levels/BotConfig.h"
#include "levels/DifficultyManager.h"

namespace {

constexpr int seedsAtOnce = 200;
constexpr int mostSeeds = 1000;
constexpr int runsOfASeed = 32;
constexpr size_t seedsKept = 16;  // of each difficulty, so that a level doesn't repeat itself soon

struct Seed {
  int number = 0;
  std::vector<BotInfo> games;

  float CardsLeft() const {  // on average, on the board or in the talon: few make a close end
    int left = 0;
    for (const BotInfo& game : games) left += game.cardsLeftOnBoard + game.talonCardsLeft;
    return static_cast<float>(left) / static_cast<float>(games.size());
  }
};

void AddBySeed(const LevelInfo& level, std::vector<Seed>& seeds) {
  for (const BotInfo& game : level.infos) {
    if (seeds.empty() || seeds.back().number != game.seed) seeds.push_back({.number = game.seed});
    seeds.back().games.push_back(game);
  }
}

// In a hard level few seeds are easy, and in a simple one few lie between won and lost.
bool HasEnough(const std::vector<Seed>& seeds, const std::vector<DifficultyBucket>& difficulties) {
  constexpr float percentMissed = 10;
  return std::ranges::all_of(difficulties, [&](const DifficultyBucket& difficulty) {
    const auto fits = [&](const Seed& seed) {
      return difficulty.MissedBy(seed.games) <= percentMissed;
    };
    return std::ranges::count_if(seeds, fits) >= static_cast<ptrdiff_t>(seedsKept);
  });
}

// Of each difficulty the seeds that are nearest to it, and among equal ones those with the closest
// ends.
std::string GradeLevel(App& app, const std::string& level) {
  const auto& difficulties = Manager::Get<DifficultyManager>()->difficultyConfig->buckets;
  std::vector<Seed> seeds;
  while (seeds.size() < mostSeeds && !HasEnough(seeds, difficulties)) {
    std::vector<int> numbers(seedsAtOnce);
    std::iota(numbers.begin(), numbers.end(), 3 + seeds.size());  // 0 to 2 are no seeds
    const auto played =
        LetBotPlay(app, {.level = level, .seeds = numbers, .set = [](BotConfig& bot) {
                           bot.runsPerSeed = runsOfASeed;
                         }});
    AddBySeed(played.at(0), seeds);
  }

  std::string lines;
  for (const auto& difficulty : difficulties) {
    std::ranges::sort(seeds, {}, [&difficulty](const Seed& seed) {
      return difficulty.MissedBy(seed.games) + seed.CardsLeft();
    });
    lines += "  \"seeds.difficulty." + difficulty.id + ".level." + level + "\": \"";
    for (size_t i = 0; i < std::min(seedsKept, seeds.size()); ++i) {
      lines += (i ? "_" : "") + std::to_string(seeds[i].number);
    }
    lines += "\",\n";
  }
  return lines;
}

struct SeedsFile {
  std::string introduction;                   // all before the values
  std::map<std::string, std::string> levels;  // the lines of each

  explicit SeedsFile(const std::string& file) {
    std::ifstream stream(file);
    for (std::string line; std::getline(stream, line);) {
      const size_t name = line.find(".level.");
      if (name == std::string::npos) {
        if (levels.empty() && !line.starts_with('{')) introduction += line + '\n';
        continue;
      }
      if (!line.ends_with(',')) line += ',';
      const size_t start = name + 7;
      levels[line.substr(start, line.find('"', start) - start)] += line + '\n';
    }
  }
};

}  // namespace

// Levels whose faces are fixed have no seeds.
int Grade(const Arguments& arguments) {
  const std::string file = CONTENT_FOLDER "/model/seeds.json";
  const std::vector<std::string> order = OrderOfLevels();
  std::vector<std::string> levels = ChosenLevels(arguments.words, order);
  std::erase_if(levels,
      [](const std::string& level) { return level.find("noCheater") != std::string::npos; });
  std::vector<std::string> lines(levels.size());
  OnAllCores(levels.size(), [&](App& app, size_t task) {
    lines[task] = GradeLevel(app, levels[task]);
    std::puts(levels[task].c_str());
  });

  SeedsFile seeds(file);
  for (size_t i = 0; i < levels.size(); ++i) seeds.levels[levels[i]] = lines[i];
  std::string text;
  for (const std::string& level : order) text += seeds.levels[level];
  if (text.ends_with(",\n")) text.erase(text.size() - 2, 1);
  text = seeds.introduction + "{\n" + text + "}\n";
  if ((std::ofstream(file) << text).flush()) return 0;
  std::fprintf(stderr, "%s can't be written\n", file.c_str());
  return 1;
}
