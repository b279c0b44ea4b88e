#pragma once

#include <functional>
#include <ranges>
#include <set>
#include <stdexcept>
#include <vector>

#include "engine/App.h"
#include "engine/Random.h"
#include "library/Sequence.h"

// Lists made from other lists while they are walked: nothing runs for elements that nobody reaches.
// A list that is passed by name is walked in place and has to stay; a temporary one is taken over.
class SequenceExtensions {
 public:
  // Pairs, as long as both lists have elements.
  template <std::ranges::viewable_range In1, std::ranges::viewable_range In2, class F>
  static auto Combine(In1&& in1, In2&& in2, F func) {
    using Result = std::decay_t<decltype(func(*in1.begin(), *in2.begin()))>;
    return Sequence(
        [in1 = std::views::all(std::forward<In1>(in1)),
            in2 = std::views::all(std::forward<In2>(in2)), func]() mutable -> SequenceWalk<Result> {
          auto second = in2.begin();
          for (auto&& first : in1) {
            if (second == in2.end()) co_return;
            co_yield func(first, *second);
            ++second;
          }
        });
  }

  // The first element with each key.
  template <std::ranges::viewable_range Source, class Key>
  static auto Distinct(Source&& source, Key keySelector) {
    return Sequence([source = std::views::all(std::forward<Source>(source)),
                        keySelector]() mutable -> Walk<Source> {
      std::set<std::decay_t<decltype(keySelector(*source.begin()))>> keys;
      for (auto&& element : source) {
        if (keys.insert(keySelector(element)).second) co_yield element;
      }
    });
  }

  template <std::ranges::viewable_range Source, class F>
  static auto Do(Source&& source, F action) {
    return DoWhile(std::forward<Source>(source), action, [] { return false; });
  }
  // The action runs once for each element, and again as long as the condition holds.
  template <std::ranges::viewable_range Source, class F, class Condition>
  static auto DoWhile(Source&& source, F action, Condition compareFunc) {
    return Sequence([source = std::views::all(std::forward<Source>(source)), action,
                        compareFunc]() mutable -> Walk<Source> {
      for (auto&& element : source) {
        do action(element);
        while (compareFunc());
        co_yield element;
      }
    });
  }

  // What is left between two iterators. All walks share the first one.
  template <std::forward_iterator Iterator>
  static auto FromEnumerator(Iterator& enumerator, Iterator end) {
    using Element = std::remove_reference_t<std::iter_reference_t<Iterator>>;
    return Sequence([&enumerator, end]() -> SequenceWalk<Element> {
      while (enumerator != end) co_yield *enumerator++;
    });
  }

  // What the pointers or optionals hold that the generator returns, up to the first empty one.
  template <class F>
  static auto Generate(F generator) {
    using Element = std::remove_reference_t<decltype(*generator())>;
    return Sequence([generator]() mutable -> SequenceWalk<Element> {
      while (auto element = generator()) co_yield *element;
    });
  }

  // In another order each time.
  template <std::ranges::viewable_range Source>
  requires std::ranges::forward_range<Source>
  static auto Shuffle(Source&& source) {
    return Sequence(
        [source = std::views::all(std::forward<Source>(source))]() mutable -> Walk<Source> {
          std::vector<std::ranges::iterator_t<decltype(source)>> order;
          for (auto element = source.begin(); element != source.end(); ++element) {
            order.push_back(element);
          }
          App::State<Random>().Shuffle(order);
          for (const auto& element : order) co_yield *element;
        });
  }

  template <class T>
  static auto Single(T value, int count = 1) {
    if (count < 0) throw std::out_of_range("Something can't be there less than never");
    return std::views::iota(0, count) | std::views::transform([value](int) { return value; });
  }

  template <std::ranges::viewable_range Collection, class Condition>
  static auto TakeUntil(Collection&& collection, Condition endCondition) {
    return std::views::take_while(
        std::forward<Collection>(collection), std::not_fn(std::move(endCondition)));
  }

  // Hands over a Hold, a unique_ptr or the like for the time of one element.
  template <class T>
  static auto UseDisposible(T obj) {
    return Sequence([obj = std::move(obj)]() mutable -> SequenceWalk<T> {
      T used = std::move(obj);
      co_yield used;
    });
  }

 private:
  template <class Source>
  using Walk = SequenceWalk<std::remove_reference_t<std::ranges::range_reference_t<Source>>>;
};
