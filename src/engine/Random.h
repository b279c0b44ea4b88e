#pragma once

#include <cstdint>
#include <random>
#include <utility>

// Chance that nothing has to repeat: which way a leaf falls, which sentence is said. What a level's
// seed must bring back never draws from here.
class Random {
 public:
  Random();                             // never the same twice
  explicit Random(std::uint64_t seed);  // the same on every machine, for tests

  int Below(int count);                  // 0 … count - 1; there must be one
  float Between(float low, float high);  // both ends included

  template <class List>
  void Shuffle(List& list) {
    for (int left = static_cast<int>(list.size()); left > 1; left--) {
      using std::swap;
      swap(list[left - 1], list[Below(left)]);
    }
  }

 private:
  std::mt19937_64 generator;
};
