/*
 * Searches for runs in which each card is the NextCard or PreviousCard of the one before. The
 * searches take a card out of the shared counts, recurse and put it back, so `open` is unchanged
 * when they return. CountStreak adds up the ways to play on, while MinimumStreakCover uses up its
 * own copy, run by run, until no card is left.
 */
#include "levels/deal/Streaks.h"

#include <algorithm>
#include <string_view>
#include <unordered_map>

namespace deal {

ValueCounts CountValues(const std::vector<Card>& cards) {
  ValueCounts counts{};
  for (const Card& card : cards) {
    if (card.value != CardValue::None) ++counts[static_cast<int>(card.value)];
  }
  return counts;
}

int CountStreak(CardValue from, ValueCounts& open, int limit) {
  int streak = 0;
  for (const CardValue next : {NextCard(from), PreviousCard(from)}) {
    uint8_t& left = open[static_cast<int>(next)];
    if (left == 0) continue;

    streak = std::max(streak, 1);
    // This return has to stay before the card is taken out, or the caller's counts would lack it.
    if (streak >= limit) return limit;

    // Cards of one value lead to the same runs, so one of them speaks for all.
    const int cards = left--;
    // Rounded up, so that the equal branches together still reach the limit: with limit 5, streak
    // 1 and 2 cards, each counts up to (5 - 1 + 1) / 2 = 2.
    const int missing = (limit - streak + cards - 1) / cards;
    streak += cards * CountStreak(next, open, missing);
    ++left;
  }
  return std::min(streak, limit);
}

namespace {

class LongestStreaks {
 public:
  // The number of cards in the longest run that starts with this value.
  int Length(CardValue first, ValueCounts& open) {
    uint8_t& left = open[static_cast<int>(first)];
    if (left == 0) return 0;

    const auto [known, isNew] = lengths.try_emplace({first, open}, 0);
    // The recursion adds entries, which can invalidate the iterator but not this reference.
    int& length = known->second;
    if (!isNew) return length;

    --left;
    const int rest = std::max(Length(NextCard(first), open), Length(PreviousCard(first), open));
    ++left;
    return length = 1 + rest;
  }

 private:
  struct Start {
    CardValue first;
    ValueCounts open;
    bool operator==(const Start&) const = default;
  };
  struct Hash {
    size_t operator()(const Start& start) const {
      const std::string_view open(
          reinterpret_cast<const char*>(start.open.data()), start.open.size());
      return std::hash<std::string_view>()(open) + static_cast<size_t>(start.first);
    }
  };
  std::unordered_map<Start, int, Hash> lengths;  // without it, thirty open cards would take hours
};

}  // namespace

int MinimumStreakCover(ValueCounts open) {
  LongestStreaks streaks;
  int cover = 0;
  for (;; ++cover) {
    CardValue card = CardValue::None;
    int longest = 0;
    for (int value = 0; value < 13; ++value) {
      const int length = streaks.Length(CardValue(value), open);
      if (length > longest) {
        longest = length;
        card = CardValue(value);
      }
    }
    if (longest == 0) return cover;

    // Take this run away.
    for (int left = longest; left > 0; --left) {
      --open[static_cast<int>(card)];
      // With this card gone, the longer side continues the run. After the last card both are 0 and
      // the move no longer matters.
      const bool goesUp =
          streaks.Length(NextCard(card), open) >= streaks.Length(PreviousCard(card), open);
      card = goesUp ? NextCard(card) : PreviousCard(card);
    }
  }
}

}  // namespace deal
