#pragma once

#include <queue>
#include <ranges>
#include <stdexcept>
#include <unordered_set>
#include <utility>
#include <vector>

#include "engine/App.h"
#include "engine/Random.h"
#include "levels/deal/DeterministicRNG.h"

// Small things that lists are asked for. Where a list has no such element, the answer is an empty
// value: a null reference, 0, "".
class ListExtensions {
 public:
  template <std::ranges::range List>
  static bool IsNullOrEmpty(const List& list) {
    return std::ranges::empty(list);
  }
  template <std::ranges::range List>
  static bool IsNullOrEmpty(const List* list) {
    return !list || std::ranges::empty(*list);
  }

  template <class List>
  static void Shuffle(List& list) {
    App::State<Random>().Shuffle(list);
  }
  // The same seed gives the same order. It draws once for each element but the last one.
  template <class List>
  static void Shuffle(List& list, DeterministicRNG& chance) {
    for (int left = static_cast<int>(std::ranges::size(list)); left > 1; --left) {
      std::swap(list[chance.Next(0, left)], list[left - 1]);
    }
  }

  template <class T>
  static T DequeueOrNull(std::queue<T>& queue) {
    if (queue.empty()) return {};
    T head = std::move(queue.front());
    queue.pop();
    return head;
  }

  template <class T>
  static T GetLastItem(const std::vector<T>& list) {
    return list.empty() ? T{} : list.back();
  }
  template <class T>
  static T GetRandomItem(const std::vector<T>& list) {
    return list.empty() ? T{} : list[RandomIndex(list)];
  }
  template <class T>
  static T GetAndRemoveRandomItem(std::vector<T>& list) {  // there must be one
    if (list.empty()) throw std::out_of_range("Asked for an item of an empty list");
    const auto item = list.begin() + RandomIndex(list);
    T taken = std::move(*item);
    list.erase(item);
    return taken;
  }

  template <class T, class... Items>
  static void AddMultiple(std::vector<T>& list, Items&&... items) {
    (list.push_back(std::forward<Items>(items)), ...);
  }

  // The first element with each key, in the order of the collection.
  template <std::ranges::input_range Collection, class Key>
  static auto RemoveDuplicates(const Collection& collection, Key keyOf) {
    std::vector<std::ranges::range_value_t<Collection>> firsts;
    std::unordered_set<int> keys;
    for (const auto& element : collection) {
      if (keys.insert(keyOf(element)).second) firsts.push_back(element);
    }
    return firsts;
  }

 private:
  template <class List>
  static int RandomIndex(const List& list) {
    return App::State<Random>().Below(static_cast<int>(list.size()));
  }
};
