/*
 * Pins the generator to exact outputs for fixed seeds, so a change in its arithmetic or in how
 * many numbers a call uses up shows as a failed check.
 */
#include "levels/deal/DeterministicRNG.h"

#include <doctest/doctest.h>

TEST_CASE("a seed gives the same numbers on every machine") {
  DeterministicRNG one(1);
  CHECK(one.NextUInt32() == 1791095845u);
  CHECK(one.NextUInt32() == 4282876139u);

  DeterministicRNG negative(-1);
  CHECK(negative.NextUInt32() == 419326371u);
  CHECK(negative.NextUInt32() == 479346978u);

  DeterministicRNG percent(12345);
  for (const int expected : {93, 90, 32, 14, 19, 4, 21, 83, 57, 54}) {
    CHECK(percent.Next(1, 101) == expected);
  }
  DeterministicRNG cards(12345);
  for (const int expected : {48, 46, 16, 6, 9, 2}) CHECK(cards.Next(0, 52) == expected);
}

TEST_CASE("a draw is rounded in single precision") {
  DeterministicRNG random(553);
  for (int i = 0; i < 24; ++i) random.Next(0, 52);
  CHECK(random.Next(0, 52) == 17);  // 16.9999998: whole numbers would give 16
}

TEST_CASE("a draw with nothing to choose still takes its turn") {
  DeterministicRNG random(12345);
  CHECK(random.Next(5, 5) == 5);
  // 90 is the second number that seed 12345 gives for this range in the first test, so the empty
  // range above used up the first, 93.
  CHECK(random.Next(1, 101) == 90);
}

TEST_CASE("a seed shuffles a list in one way") {
  std::vector<int> list = {1, 2, 3, 4, 5, 6, 7, 8};
  DeterministicRNG(12345).Shuffle(list);
  CHECK(list == std::vector<int>{6, 3, 4, 5, 1, 2, 7, 8});
}
