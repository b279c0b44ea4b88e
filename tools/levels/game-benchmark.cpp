// How long it takes to make a card, and how many whole games a second the card game can play, on
// one thread and on several: game-benchmark [LEVEL [GAMES [THREADS]]]

#include <atomic>
#include <chrono>
#include <cstdio>
#include <string>
#include <thread>
#include <vector>

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "game/HastyPlayer.h"
#include "solo/SoloServer.h"

namespace {

using Clock = std::chrono::steady_clock;

struct Result {
  double gamesASecond = 0;
  int wins = 0;
};

Files GameFiles(const SoloServer& server) {
  return Files(server.PlayerFolder(), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)});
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

Result Measure(const std::string& level, int games, int threads) {
  std::atomic<int> wins = 0, ready = 0;
  std::atomic<bool> begins = false;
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
  std::printf("A card is made in %.1f microseconds\n", MicrosecondsForACard());
  for (const int threads : {1, mostThreads}) {
    const Result result = Measure(level, games, threads);
    std::printf("%s, %d thread%s: %.0f games a second, %.0f %% won\n", level.c_str(), threads,
        threads > 1 ? "s" : "", result.gamesASecond, 100.0 * result.wins / (games * threads));
  }
}
