/*
 * Appends copies of a range's elements to a queue, keeping their order.
 */
#pragma once

#include <queue>
#include <ranges>

class QueueExtension {
 public:
  template <class T, std::ranges::input_range Elements>
  static void EnqueueRange(std::queue<T>& queue, Elements&& elements) {
    for (auto&& element : elements) queue.push(element);
  }
};
