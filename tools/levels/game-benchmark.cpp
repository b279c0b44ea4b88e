// How many whole games a second the card game can play, on one thread and on several:
// game-benchmark [LEVEL [GAMES [THREADS]]]

#include <atomic>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <string>
#include <thread>
#include <vector>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Scenes.h"
#include "game/HastyPlayer.h"

namespace {

struct Result {
  double gamesASecond = 0;
  int wins = 0;
};

Result Measure(const std::string& level, int games, int threads) {
  using Clock = std::chrono::steady_clock;
  std::atomic<int> wins = 0, ready = 0;
  std::atomic<bool> begins = false;
  std::vector<std::thread> players;
  for (int number = 0; number < threads; ++number) {
    players.emplace_back([&, number] {
      const auto data =
          std::filesystem::temp_directory_path() / ("game-benchmark-" + std::to_string(number));
      App app(Files(data, {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)}));
      app.logger->SetFilter(LogLevel::Error);
      App::State<Scenes>().Load("Initial");
      HastyPlayer player(app, level);
      ++ready;
      begins.wait(false);
      for (int seed = 1; seed <= games; ++seed) {
        player.StartAgain(seed);
        wins += player.PlayToEnd();
      }
    });
  }
  while (ready < threads) std::this_thread::yield();
  const Clock::time_point start = Clock::now();
  begins = true;
  begins.notify_all();
  for (std::thread& player : players) player.join();
  const double seconds = std::chrono::duration<double>(Clock::now() - start).count();
  return {games * threads / seconds, wins};
}

}  // namespace

int main(int count, char** arguments) {
  const std::string level = count > 1 ? arguments[1] : "t155_b30";
  const int games = count > 2 ? std::stoi(arguments[2]) : 1000;
  const int mostThreads = count > 3 ? std::stoi(arguments[3]) : 8;
  for (const int threads : {1, mostThreads}) {
    const Result result = Measure(level, games, threads);
    std::printf("%s, %d thread%s: %.0f games a second, %.0f %% won\n", level.c_str(), threads,
        threads > 1 ? "s" : "", result.gamesASecond, 100.0 * result.wins / (games * threads));
  }
}
