// Writes content/model/seeds.json: how hard each level is with which seed. Whoever changes the
// deal, its settings or a level runs it again; that takes a few seconds a level.

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <random>
#include <sstream>
#include <string>
#include <vector>

#include "PlayedLevels.h"
#include "game/HastyPlayer.h"

namespace {

// How many games of a hundred are won at each difficulty by somebody who takes any card that fits.
constexpr float wantedWins[] = {100, 82, 70, 58, 47};

constexpr int seedsTried = 200;
constexpr int gamesOfASeed = 32;
constexpr size_t seedsKept = 16;  // of each difficulty, so that a level doesn't repeat itself soon

struct Seed {
  int number = 0;
  float wins = 0;       // percent
  float cardsLeft = 0;  // on average, on the board or in the talon: few make a close end
};

Seed PlaySeed(HastyPlayer& player, int number) {
  std::minstd_rand chance(number);
  player.choose = [&chance](const auto& fitting) { return chance() % fitting.size(); };
  Seed seed{number};
  for (int i = 0; i < gamesOfASeed; ++i) {
    player.StartAgain(number);
    const bool won = player.PlayToEnd();
    if (won) seed.wins += 100.0f / gamesOfASeed;
    const size_t left =
        won ? player.game.talon()->talonCards.size() : player.game.boardCards.size();
    seed.cardsLeft += static_cast<float>(left) / gamesOfASeed;
  }
  return seed;
}

// Of each difficulty the seeds that come nearest to its wins, and among equal ones the closest
// ends.
std::string GradeLevel(HastyPlayer& player, const std::string& level) {
  std::vector<Seed> seeds;
  for (int number = 1; number <= seedsTried; ++number) seeds.push_back(PlaySeed(player, number));

  std::ostringstream lines;
  int difficulty = 0;
  for (const float wanted : wantedWins) {
    std::ranges::sort(seeds, {},
        [wanted](const Seed& seed) { return std::abs(seed.wins - wanted) + seed.cardsLeft; });
    lines << "  \"seeds.difficulty." << ++difficulty << ".level." << level << "\": \"";
    for (size_t i = 0; i < seedsKept; ++i) lines << (i ? "_" : "") << seeds[i].number;
    lines << "\",\n";
  }
  return lines.str();
}

std::string Introduction(const std::string& file) {  // all comments before the values
  std::ifstream stream(file);
  std::string text;
  for (std::string line; std::getline(stream, line) && !line.starts_with('{');) text += line + '\n';
  return text;
}

}  // namespace

int main() {
  const std::string file = CONTENT_FOLDER "/model/seeds.json";
  const std::vector<std::string> order = OrderOfLevels();
  std::vector<std::string> lines(order.size());
  PlayLevels(order, [&lines](App& app, size_t number, const std::string& level) {
    if (level.find("noCheater") != std::string::npos) return;  // it isn't dealt by plan
    HastyPlayer player(app, level);
    lines[number] = GradeLevel(player, level);
    std::puts(level.c_str());
  });

  std::string seeds;
  for (const std::string& line : lines) seeds += line;
  if (seeds.ends_with(",\n")) seeds.erase(seeds.size() - 2, 1);
  const std::string text = Introduction(file) + "{\n" + seeds + "}\n";
  if (!(std::ofstream(file) << text).flush()) {
    std::fprintf(stderr, "%s can't be written\n", file.c_str());
    return 1;
  }
}
