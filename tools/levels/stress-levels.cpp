// Plays levels at any pace and with moves taken back, and tells where the table was out of order
// afterwards: stress-levels [--seeds N] [--threads N] [LEVEL…], without names all of them.

#include <atomic>
#include <cstdio>
#include <filesystem>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "TemporaryFolder.h"
#include "engine/Log.h"
#include "engine/Scenes.h"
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

// What went wrong, a line each.
std::string PlayLevel(const std::string& level, int seeds) {
  const TemporaryFolder data;
  App app(Files(data.path, {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)}));
  std::string problems;
  int seed = 0;
  app.logger->SetFilter(LogLevel::Error);
  App::State<Scenes>().Load("Initial");
  int wins = 0;
  while (seed < seeds) {
    RestlessPlayer player(app, level);
    while (seed < seeds && player.wins == 0) {
      const std::string problem = player.Play(++seed);
      if (!problem.empty()) {
        problems += level + ", seed " + std::to_string(seed) + ": " + problem + "\n";
      }
    }
    wins += player.wins;
  }
  std::printf("%s: %d of %d won\n", level.c_str(), wins, seeds);
  return problems;
}

}  // namespace

int main(int count, char** arguments) {
  int seeds = 100, threads = static_cast<int>(std::thread::hardware_concurrency());
  std::vector<std::string> levels;
  for (int i = 1; i < count; ++i) {
    const std::string word = arguments[i];
    if (word == "--seeds" && i + 1 < count) {
      seeds = std::stoi(arguments[++i]);
    } else if (word == "--threads" && i + 1 < count) {
      threads = std::stoi(arguments[++i]);
    } else {
      levels.push_back(word);
    }
  }
  if (levels.empty()) levels = AllLevels();

  std::atomic<size_t> next = 0;
  std::mutex mutex;
  std::string problems;
  std::vector<std::thread> players;
  for (int i = 0; i < threads; ++i) {
    players.emplace_back([&] {
      for (size_t level; (level = next++) < levels.size();) {
        const std::string found = PlayLevel(levels[level], seeds);
        const std::lock_guard lock(mutex);
        problems += found;
      }
    });
  }
  for (std::thread& player : players) player.join();
  std::printf("%s", problems.c_str());
  return problems.empty() ? 0 : 1;
}
