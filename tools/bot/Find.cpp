/*
 * Looks for a text in the runs told in a folder, and prints for each level those seeds with it
 * that seeds.json holds as well. The names of the files tell the level, and their lines the seeds.
 */
#include <algorithm>
#include <cstdio>
#include <fstream>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>

#include "Commands.h"
#include "engine/Files.h"
#include "levels/deal/DifficultyRules.h"

namespace {

// The level and the seeds of a file "BotInfo for Level t1_b20 Cards 20 ….txt".
std::string LevelOf(const std::string& file) {
  std::istringstream words(file);
  std::string word;
  // The level is the fourth word. With fewer words the stream fails, and the level is empty.
  for (int i = 0; i < 4; ++i) words >> word;
  return words ? word : "";
}

std::set<int> SeedsWith(const std::string& text, const std::string& runs) {
  std::set<int> seeds;
  std::istringstream lines(runs);
  for (std::string line; std::getline(lines, line);) {
    int seed = 0;
    const bool isRun = std::sscanf(line.c_str(), "seed: %d,", &seed) == 1;
    if (isRun && line.find(text) != std::string::npos) seeds.insert(seed);
  }
  return seeds;
}

std::set<int> SavedSeeds(const std::string& level) {
  std::set<int> seeds;
  std::ifstream file(CONTENT_FOLDER "/model/seeds.json");
  for (std::string line; std::getline(file, line);) {
    // The dot before and the quote after the name keep t1_b2 from finding the line of t1_b20.
    const size_t values = line.find(".level." + level + "\": \"");
    if (values == std::string::npos) continue;
    // Skips the colon, the space and the quote, so `start` is the first character of the value.
    // Several lines may name the level; their seeds are joined.
    const size_t start = line.find(": \"", values) + 3;
    const auto numbers = SplitNumbers(line.substr(start, line.find('"', start) - start));
    seeds.insert(numbers.begin(), numbers.end());
  }
  return seeds;
}

}  // namespace

int Find(const Arguments& arguments) {
  if (arguments.words.size() != 2) {
    std::fputs("Name a text and a folder\n", stderr);
    return 1;
  }
  const Folder folder(arguments.words[1]);
  std::map<std::string, std::set<int>> found;
  for (const std::string& file : folder.List("", ".txt")) {
    if (!file.starts_with("BotInfo for Level ")) continue;
    // Several files may tell of one level, so their seeds are merged. A file without the text
    // still enters its level, which then gets a line without seeds.
    found[LevelOf(file)].merge(SeedsWith(arguments.words[0], folder.Read(file).value_or("")));
  }
  if (found.empty()) throw std::runtime_error("No runs are told in " + arguments.words[1]);
  for (const auto& [level, seeds] : found) {
    std::printf("%s", level.c_str());
    const std::set<int> saved = SavedSeeds(level);
    for (const int seed : seeds) {
      if (saved.contains(seed)) std::printf(" %d", seed);
    }
    std::puts("");
  }
  return 0;
}
