/*
 * Lets the bot play the named levels, or all, and prints how many runs were lost. Play makes one
 * Grading of the arguments, Share cuts it into tasks by level and by group of seeds, and
 * OnAllCores has them played. The parts of a level are then joined again by its name and the
 * length of the talon, before they are printed and, for one process, saved.
 */
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <numeric>
#include <stdexcept>

#include "Commands.h"
#include "Games.h"
#include "engine/Files.h"
#include "levels/BotConfig.h"
#include "levels/deal/DifficultyRules.h"

namespace {

// A level's seeds are shared among the cores, as long as each has enough to do.
std::vector<Grading> Share(const std::vector<std::string>& levels, const std::vector<int>& seeds,
    int runs, const Grading& grading) {
  constexpr size_t enoughRuns = 500;
  // With 3 runs a task gets 166 seeds, so 400 seeds make tasks of 166, 166 and 68. With more than
  // 500 runs each seed is a task of its own.
  const size_t share = std::max<size_t>(1, enoughRuns / std::max(runs, 1));
  std::vector<Grading> tasks;
  for (const std::string& level : levels) {
    for (size_t first = 0; first < seeds.size(); first += share) {
      tasks.push_back(grading);
      tasks.back().level = level;
      tasks.back().seeds.assign(
          seeds.begin() + first, seeds.begin() + std::min(first + share, seeds.size()));
    }
  }
  return tasks;
}

void Print(const LevelInfo& level) {
  const auto lost = std::ranges::count_if(
      level.infos, [](const BotInfo& run) { return run.cardsLeftOnBoard > 0; });
  std::printf("%s, talon %d: %zu runs, %td lost\n", level.name.c_str(), level.talonCards,
      level.infos.size(), lost);
  if (level.branchCoefficient >= 0) {
    std::printf("  branching coefficient %.2f\n", level.branchCoefficient);
  }
}

}  // namespace

int Play(const Arguments& arguments) {
  std::vector<int> seeds = SplitNumbers(arguments.Text("seeds", ""));
  // Done before the check below, so that "1_2" is refused and not replaced by the default seeds.
  std::erase_if(seeds, [](int number) { return number >= 0 && number <= 2; });  // no seeds
  if (seeds.empty()) {
    if (arguments.options.contains("seeds")) {
      throw std::runtime_error("Seeds look like 5_7, and begin with 3");
    }
    seeds.resize(arguments.Number("amount", 100));
    // Unless told otherwise, these are seeds 3 to 102.
    std::iota(seeds.begin(), seeds.end(), 3);
  }
  const int runs = arguments.Number("runs", 3);
  // The enumeration's value 0 gives the default name, and the variable also tells the name
  // functions which enumeration is meant.
  BotProcess process{};
  const std::string processName = arguments.Text("process", NameOf(process));
  const int processNumber = FindName(processName, EnumNames(process));
  if (processNumber < 0 || arguments.words.empty()) {
    std::fprintf(stderr, "Name a level, and one of %s\n", EnumNames(process).data());
    return 1;
  }
  process = static_cast<BotProcess>(processNumber);

  const auto set = [&](BotConfig& config) {
    config.runsPerSeed = runs;
    config.process = process;
    config.talonAdditionInterval = arguments.Number("longer-talon", 0);
    config.talonAdditionAmount = arguments.Number("times", 1);
  };
  const std::vector<Grading> tasks = Share(ChosenLevels(arguments.words, AllLevels()), seeds, runs,
      {.botConfig = arguments.Text("like", "bot/Hasty"), .set = set});
  std::vector<std::vector<LevelInfo>> results(tasks.size());
  OnAllCores(
      tasks.size(), [&](App& app, size_t task) { results[task] = LetBotPlay(app, tasks[task]); });

  std::vector<LevelInfo> played;
  for (const std::vector<LevelInfo>& passes : results) {
    for (const LevelInfo& pass : passes) {
      const auto same = std::ranges::find_if(played, [&pass](const LevelInfo& level) {
        return level.name == pass.name && level.talonCards == pass.talonCards;
      });
      // Results lie in the order of the tasks, not in that of finishing, so the runs are joined in
      // the same order each time.
      same == played.end() ? played.push_back(pass) : same->Append(pass);
    }
  }
  const Folder folder(std::filesystem::absolute(arguments.Text("to", "bot")));
  bool isSaved = true;
  for (const LevelInfo& level : played) {
    Print(level);
    // `&=` doesn't stop at a failure: the other levels are still saved, and the command returns 1.
    if (process == BotProcess::PlayLevel) isSaved &= level.Save(folder);
  }
  return isSaved ? 0 : 1;
}
