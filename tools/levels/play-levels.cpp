// How often levels are won: play-levels [LEVEL …] plays each with the seeds of its difficulties,
// like somebody who takes any card that fits, and like somebody who looks ahead. Without names it
// plays all that players get, in their order.

#include <algorithm>
#include <array>
#include <cstdio>
#include <iterator>
#include <random>
#include <sstream>
#include <string>
#include <vector>

#include "PlayedLevels.h"
#include "engine/App.h"
#include "engine/Content.h"
#include "game/HastyPlayer.h"
#include "levels/LevelSetup.h"
#include "mechanics/Reward.h"
#include "model/DifficultyModule.h"
#include "model/ModelManager.h"

namespace {

using Cards = std::vector<Ref<BoardCard>>;

constexpr int difficulties = 5;
constexpr int gamesOfASeed = 4;
constexpr int boughtCards = 5;

// How one of the players fares at one difficulty.
struct Result {
  int games = 0, won = 0;
  int nearlyWon = 0;      // lost with one to three cards left
  int wonAfterwards = 0;  // lost, and won with five more cards for the talon

  void Add(const Result& other) {
    games += other.games;
    won += other.won;
    nearlyWon += other.nearlyWon;
    wonAfterwards += other.wonAfterwards;
  }
  int Percent(int part) const { return games ? (100 * part + games / 2) / games : 0; }
};

struct LevelResult {
  std::string name;
  std::array<Result, difficulties> hasty, careful;
};

// ---- Players

// The longest row that the open cards allow after this one.
int RowAfter(BoardCard& card, const Cards& open, std::vector<bool>& taken, int depth) {
  int longest = 0;
  for (size_t i = 0; depth > 0 && i < open.size(); ++i) {
    if (taken[i] || !card.cardItem->CheckMatch(card, *open[i])) continue;
    taken[i] = true;
    longest = std::max(longest, 1 + RowAfter(*open[i], open, taken, depth - 1));
    taken[i] = false;
  }
  return longest;
}

int CardsBelow(const LevelElement& card) {
  int below = 0;
  for (const LevelElement* next : card.nodesBelow) below = std::max(below, 1 + CardsBelow(*next));
  return below;
}

// Prefers the card that lets most others follow, then the one that lies on most.
size_t LookAhead(const Cards& fitting, const Cards& open) {
  const auto worth = [&open](const Ref<BoardCard>& card) {
    std::vector<bool> taken(open.size());
    taken[std::ranges::find(open, card) - open.begin()] = true;
    return std::pair(RowAfter(*card, open, taken, 6), CardsBelow(*card->GetElement()));
  };
  return std::ranges::max_element(fitting, {}, worth) - fitting.begin();
}

Result PlaySeed(HastyPlayer& player, int seed) {
  Result result;
  for (int i = 0; i < gamesOfASeed; ++i) {
    player.StartAgain(seed);
    ++result.games;
    if (player.PlayToEnd()) {
      ++result.won;
      continue;
    }
    if (player.game.boardCards.size() <= 3) ++result.nearlyWon;
    App::State<Content>().Get<Reward>("rewards/ExtraCards").ClaimReward(boughtCards, false);
    if (player.PlayToEnd()) ++result.wonAfterwards;
  }
  return result;
}

// ---- Levels

std::vector<int> Seeds(const std::string& level, int difficulty) {
  std::string text = ModelManager::GetModule<DifficultyModule>()->GetSeeds(difficulty, level);
  std::ranges::replace(text, '_', ' ');
  std::istringstream numbers(text);
  return {std::istream_iterator<int>(numbers), {}};
}

void PlayLevel(App& app, LevelResult& level) {
  HastyPlayer player(app, level.name);
  std::minstd_rand chance(1);
  for (int difficulty = 0; difficulty < difficulties; ++difficulty) {
    for (const int seed : Seeds(level.name, difficulty + 1)) {
      player.choose = [&chance](const Cards& fitting) { return chance() % fitting.size(); };
      level.hasty[difficulty].Add(PlaySeed(player, seed));
      player.choose = [&player](const Cards& fitting) {
        return LookAhead(fitting, player.game.revealedBoardCards);
      };
      level.careful[difficulty].Add(PlaySeed(player, seed));
    }
  }
}

void Print(const LevelResult& level) {
  std::printf("%-20s", level.name.c_str());
  for (const auto* results : {&level.hasty, &level.careful}) {
    for (const Result& result : *results) std::printf("%5d", result.Percent(result.won));
    std::printf("   ");
  }
  Result all;
  for (const Result& result : level.hasty) all.Add(result);
  all.games -= all.won;  // of those that were lost
  std::printf("%7d%8d\n", all.Percent(all.nearlyWon), all.Percent(all.wonAfterwards));
}

}  // namespace

int main(int count, char** arguments) {
  const std::vector<std::string> wanted(arguments + 1, arguments + count);
  std::vector<LevelResult> results(OrderOfLevels().size());
  PlayLevels(OrderOfLevels(), [&](App& app, size_t number, const std::string& level) {
    if (!wanted.empty() && std::ranges::find(wanted, level) == wanted.end()) return;
    results[number].name = level;
    PlayLevel(app, results[number]);
  });

  std::puts("Percent won by who      takes any card            looks ahead             when lost:");
  std::puts(
      "at difficulty           1    2    3    4    5        1    2    3    4    5   nearly  5 "
      "more");
  LevelResult all{"all"};
  for (const LevelResult& level : results) {
    if (level.name.empty()) continue;
    Print(level);
    for (int i = 0; i < difficulties; ++i) {
      all.hasty[i].Add(level.hasty[i]);
      all.careful[i].Add(level.careful[i]);
    }
  }
  Print(all);
}
