// Prints what the deal's choices cost in a whole game.

#include <algorithm>
#include <chrono>
#include <cstdio>

#include "deal/StackTable.h"

namespace {

void Measure(int stacks, int cardsInStack, bool countsRuns) {
  AdhocConfigWrapper config{.winRate = 60,
      .talonWeight = {0, 1, 2, 1},
      .boardWeight = {2, 1, 1},
      .streakConfig = {0, 3, 4, 3},
      .minTalonCards = 10};
  config.abTestData.isNewBoardCardsCountingEnabled = countsRuns;

  constexpr int games = 2000;
  StackTable table(stacks, cardsInStack);
  LevelScenarioController deal;
  size_t faces = 0;
  double sum = 0;
  double slowest = 0;
  for (int seed = 1; seed <= games; ++seed) {
    const auto start = std::chrono::steady_clock::now();
    table.Play(deal, config, seed);
    const std::chrono::duration<double, std::milli> spent =
        std::chrono::steady_clock::now() - start;
    sum += spent.count();
    slowest = std::max(slowest, spent.count());
    faces += table.faces.size();
  }
  std::printf("%2d free cards%s: %.3f ms a game of %zu faces, the slowest %.3f ms\n", stacks,
      countsRuns ? ", counted in runs" : "", sum / games, faces / games, slowest);
}

}  // namespace

int main() {
  for (const bool countsRuns : {false, true}) {
    Measure(8, 4, countsRuns);
    Measure(20, 2, countsRuns);
  }
}
