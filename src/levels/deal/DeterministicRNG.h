#pragma once

#include <cstdint>
#include <random>
#include <utility>
#include <vector>

// Chance that a level's seed repeats: the same seed and the same order of draws give the same game
// on every machine. The standard distributions and std::shuffle don't promise that.
class DeterministicRNG {
 public:
  explicit DeterministicRNG(int seed) : mt(static_cast<uint32_t>(seed)) {}

  uint32_t NextUInt32() { return mt(); }

  // From lowerBound up to, but not including, upperBound; lowerBound when they are equal. Each call
  // uses up one output of the generator, also when there is nothing to choose.
  int Next(int lowerBound, int upperBound);

  template <class T>
  void Shuffle(std::vector<T>& list) {
    for (int last = static_cast<int>(list.size()) - 1; last > 0; --last) {
      std::swap(list[Next(0, last + 1)], list[last]);
    }
  }

 private:
  std::mt19937 mt;
};
