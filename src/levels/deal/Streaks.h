#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "levels/deal/Card.h"

namespace deal {

// How many cards there are of each value. Which runs of cards are possible depends on nothing else,
// and to search by values instead of cards keeps these searches short.
using ValueCounts = std::array<uint8_t, 13>;

ValueCounts CountValues(const std::vector<Card>& cards);  // a card without a value isn't counted

// How far play could go from a card of this value through the open cards: the number of cards after
// which another one fits, over every way to play on. It stops counting at the limit.
int CountStreak(CardValue from, ValueCounts& open, int limit);

// Into how few runs the open cards split, when the longest one is always taken first.
int MinimumStreakCover(ValueCounts open);

}  // namespace deal
