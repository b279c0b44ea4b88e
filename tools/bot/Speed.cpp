#include <atomic>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <string>
#include <thread>
#include <vector>

#include "Commands.h"
#include "Games.h"
#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "solo/HastyPlayer.h"
#include "solo/SoloServer.h"

namespace {

using Clock = std::chrono::steady_clock;

struct Pace {
  double gamesASecond = 0;
  double gamesACoreSecond = 0;  // when other programs take turns on the cores, too
  int wins = 0;
};

Files GameFiles(const SoloServer& server) {
  return Files(server.PlayerFolder(), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)});
}

double CoreSeconds() {  // that this thread has worked
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

double MicrosecondsForACard() {
  SoloServer server(CONTENT_FOLDER);
  App app(GameFiles(server));
  server.OpenGarden();
  const Template& card = App::State<Content>().Get<Template>("cards/Card");
  constexpr int rounds = 100, cards = 50;
  Clock::duration time{};
  for (int round = 0; round < rounds; ++round) {
    SceneObject& board = SceneObject::Create("Board");
    const Clock::time_point start = Clock::now();
    for (int i = 0; i < cards; ++i) card.Instantiate(&board);
    time += Clock::now() - start;
    board.Destroy();
    app.Step(0.01);
  }
  return std::chrono::duration<double, std::micro>(time).count() / (rounds * cards);
}

Pace Measure(const std::string& level, int games, int threads) {
  std::atomic<int> wins = 0, ready = 0;
  std::atomic<bool> begins = false;
  std::atomic<double> coreSeconds = 0;
  std::vector<std::thread> players;
  for (int number = 0; number < threads; ++number) {
    players.emplace_back([&] {
      SoloServer server(CONTENT_FOLDER);
      App app(GameFiles(server));
      app.logger->SetFilter(LogLevel::Error);
      server.OpenGarden();
      HastyPlayer player(app, level);
      ++ready;
      begins.wait(false);
      const double start = CoreSeconds();
      for (int seed = 1; seed <= games; ++seed) {
        player.StartAgain(seed);
        wins += player.PlayToEnd();
      }
      coreSeconds += CoreSeconds() - start;
    });
  }
  while (ready < threads) std::this_thread::yield();
  const Clock::time_point start = Clock::now();
  begins = true;
  begins.notify_all();
  for (std::thread& player : players) player.join();
  const double seconds = std::chrono::duration<double>(Clock::now() - start).count();
  return {games * threads / seconds, games * threads / coreSeconds, wins};
}

}  // namespace

// How long it takes to make a card, and how many whole games the bot plays in a second, on one
// thread and on several.
int Speed(const Arguments& arguments) {
  const std::string level =
      arguments.words.empty() ? "t155_b30" : ChosenLevels(arguments.words, AllLevels())[0];
  const int games = arguments.Number("games", 1000);
  std::printf("A card is made in %.1f microseconds\n", MicrosecondsForACard());
  for (const int threads : {1, arguments.Number("threads", 8)}) {
    const Pace result = Measure(level, games, threads);
    std::printf("%s, %d thread%s: %.0f games a second, %.0f %% won; %.0f in a second of its core\n",
        level.c_str(), threads, threads > 1 ? "s" : "", result.gamesASecond,
        100.0 * result.wins / (games * threads), result.gamesACoreSecond);
  }
  return 0;
}
