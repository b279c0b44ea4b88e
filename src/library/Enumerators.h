#pragma once

#include <ranges>
#include <stdexcept>

#include "engine/Random.h"
#include "engine/Routine.h"
#include "library/Sequence.h"

// Lists without an end, made from one that may change meanwhile but not run empty.
class Enumerators {
 public:
  template <std::ranges::random_access_range List>
  static auto Loop(List& list) {
    return Sequence([&list]() -> Walk<List> {
      for (size_t index = 0;; ++index) {
        index %= CountOf(list);
        co_yield list[index];
      }
    });
  }

  // Never the same place twice in a row, and not the first place at the start.
  template <std::ranges::random_access_range List>
  static auto RandomButNotPrevious(List& list) {
    return Sequence([&list]() -> Walk<List> {
      for (size_t index = 0;;) {
        const size_t count = CountOf(list), previous = index;
        while (count > 1 && index == previous) {
          index = App::State<Random>().Below(static_cast<int>(count));
        }
        co_yield list[count > 1 ? index : 0];
      }
    });
  }

  static Wait WaitForRealSeconds(float delay) { return RealSeconds(delay); }

 private:
  template <class List>
  using Walk = SequenceWalk<std::remove_reference_t<std::ranges::range_reference_t<List>>>;

  static size_t CountOf(const auto& list) {
    if (std::ranges::empty(list)) throw std::out_of_range("Asked for an element of an empty list");
    return std::ranges::size(list);
  }
};
