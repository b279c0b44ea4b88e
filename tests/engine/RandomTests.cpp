/*
 * Checks the random numbers by drawing thousands of times and comparing the counts and extremes
 * with what chance allows. Fixed seeds make the statistical cases repeatable, so they can't fail
 * now and then.
 */
#include "engine/Random.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <map>
#include <stdexcept>
#include <string>

TEST_CASE("each number below the count comes about as often as the others") {
  Random random(7);
  std::map<int, int> times;
  for (int draw = 0; draw < 60000; draw++) times[random.Below(6)]++;

  CHECK(times.size() == 6);
  CHECK(times.begin()->first == 0);
  // 60000 draws over 6 numbers make 10000 each; 5% is about 500, over five standard deviations.
  for (const auto& [number, count] : times) CHECK(count == doctest::Approx(10000).epsilon(0.05));
  CHECK_THROWS_AS(random.Below(0), std::invalid_argument);
}

TEST_CASE("a draw between two bounds reaches everything from one to the other") {
  Random random(7);
  // Each starts at the opposite bound, so the draws must move both.
  float lowest = 5, highest = -2;
  for (int draw = 0; draw < 10000; draw++) {
    const float value = random.Between(-2, 5);
    lowest = std::min(lowest, value);
    highest = std::max(highest, value);
  }
  CHECK(lowest >= -2);
  CHECK(lowest < -1.99f);
  CHECK(highest <= 5);
  CHECK(highest > 4.99f);
  CHECK(random.Between(3, 3) == 3);
}

TEST_CASE("shuffled cards are the same cards in any order") {
  Random random(7);
  std::map<std::string, int> orders;
  for (int draw = 0; draw < 6000; draw++) {
    std::string cards = "ABC";
    random.Shuffle(cards);
    orders[cards]++;
  }
  CHECK(orders.size() == 6);
  // Three cards have 3! = 6 orders, so 6000 shuffles make about 1000 of each.
  for (const auto& [cards, count] : orders) CHECK(count == doctest::Approx(1000).epsilon(0.15));
}

TEST_CASE("only a seed repeats what was drawn") {
  // Among 2^30 numbers, two different generators hardly ever agree by chance.
  const auto draw = [](Random random) { return random.Below(1 << 30); };
  CHECK(draw(Random(7)) == draw(Random(7)));
  CHECK(draw(Random(7)) != draw(Random(8)));
  CHECK(draw(Random()) != draw(Random()));
}
