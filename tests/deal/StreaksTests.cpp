/*
 * Checks the two streak searches, which work on counts of values, against slow versions that try
 * card after card. A few fixed cases come first and show what the results mean. Then 300 small
 * boards from a fixed seed go through both versions, which must agree.
 */
#include "levels/deal/Streaks.h"

#include <doctest/doctest.h>

#include <random>

namespace {

using Values = std::vector<int>;

deal::ValueCounts Count(const Values& values) {
  deal::ValueCounts counts{};
  for (const int value : values) ++counts[value];
  return counts;
}

bool Fits(int value, int other) { return CheckMatch(CardValue(value), CardValue(other)); }

// The same searches card by card, which take too long on a real board.
int CountStreakCardByCard(int from, const Values& open) {
  int streak = 0;
  bool goesOn = false;
  for (size_t i = 0; i < open.size(); ++i) {
    if (!Fits(from, open[i])) continue;
    goesOn = true;
    Values rest = open;
    rest.erase(rest.begin() + i);
    streak += CountStreakCardByCard(open[i], rest);
  }
  // Adds 1 for each point from which some card can be taken: from 5 with 4, 3, 6 and 7 open, those
  // are 5, 4 and 6, so 3.
  return streak + (goesOn ? 1 : 0);
}

Values LongestRunCardByCard(int first, Values& counts) {
  if (counts[first] == 0) return {};
  // The card is out of the counts while the run goes on, so it can't be used twice, and is put
  // back before returning.
  --counts[first];
  Values rest = LongestRunCardByCard((first + 1) % 13, counts);
  const Values other = LongestRunCardByCard((first + 12) % 13, counts);
  if (other.size() > rest.size()) rest = other;
  ++counts[first];
  rest.insert(rest.begin(), first);
  return rest;
}

int CoverCardByCard(Values counts) {
  Values longest;
  for (int first = 0; first < 13; ++first) {
    const Values run = LongestRunCardByCard(first, counts);
    if (run.size() > longest.size()) longest = run;
  }
  if (longest.empty()) return 0;
  // The longest run comes off and the rest is counted again: 4, 5, 6, 9 loses 4-5-6 and then 9, so
  // 2.
  for (const int value : longest) --counts[value];
  return 1 + CoverCardByCard(counts);
}

}  // namespace

TEST_CASE("a streak counts its side branches, too") {
  deal::ValueCounts open = Count({4, 3, 6, 7});
  CHECK(deal::CountStreak(CardValue(5), open, 100) == 3);
  CHECK(deal::CountStreak(CardValue(5), open, 2) == 2);
  CHECK(deal::CountStreak(CardValue(10), open, 100) == 0);
}

TEST_CASE("open cards split into runs") {
  const struct {
    Values open;
    int cover;
  } cases[] = {{{}, 0}, {{4}, 1}, {{4, 5, 6, 9}, 2}, {{12, 0}, 1}, {{0, 0}, 2}, {{5, 5, 6}, 1}};
  for (const auto& expected : cases) {
    CAPTURE(expected.cover);
    CHECK(deal::MinimumStreakCover(Count(expected.open)) == expected.cover);
  }
}

TEST_CASE("searching by values finds what searching card by card finds") {
  std::mt19937 random(7);
  for (int game = 0; game < 300; ++game) {
    const int spread = 4 + game % 10;  // also boards of few values, with many ways to play
    Values open(1 + random() % 8);
    for (int& value : open) value = random() % spread;

    deal::ValueCounts counts = Count(open);
    const int from = random() % 13;
    const int streak = CountStreakCardByCard(from, open);
    // Eight cards can be laid in at most 109601 ways, shorter runs included, so this limit doesn't
    // cut the count.
    CHECK(deal::CountStreak(CardValue(from), counts, 1'000'000) == streak);
    CHECK(deal::CountStreak(CardValue(from), counts, 3) == std::min(streak, 3));
    // The search must leave the counts as it found them, since the next check uses them again.
    CHECK(counts == Count(open));
    CHECK(
        deal::MinimumStreakCover(counts) == CoverCardByCard(Values(counts.begin(), counts.end())));
  }
}
