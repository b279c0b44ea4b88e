#pragma once

#include <functional>
#include <type_traits>
#include <utility>

// Steps on something that may be missing: a pointer, a Ref or an optional. Functions receive what
// it holds, and are called only when it is there.
class MaybeMonad {
 public:
  template <class Maybe, class F>
  static Maybe Do(Maybe o, F action) {
    if (o) action(*o);
    return o;
  }
  template <class Maybe, class F>
  static Maybe If(Maybe o, F evaluator) {
    return o && evaluator(*o) ? o : Maybe{};
  }
  template <class Maybe, class F>
  static Maybe Unless(Maybe o, F evaluator) {
    return o && !evaluator(*o) ? o : Maybe{};
  }

  // What the function answers; without `o` an empty value, the given one, or that of a function.
  template <class Maybe, class F>
  static auto With(const Maybe& o, F evaluator) {
    return Return(o, evaluator, std::decay_t<decltype(evaluator(*o))>{});
  }
  template <class Maybe, class F>
  static auto IfNotNull(const Maybe& o, F getValue) {
    return With(o, getValue);
  }
  template <class Maybe, class F, class Failure>
  static auto Return(const Maybe& o, F evaluator, Failure failureValue)
      -> std::decay_t<decltype(evaluator(*o))> {
    if (o) return evaluator(*o);
    if constexpr (std::is_invocable_v<Failure, const Maybe&>) {
      return failureValue(o);
    } else {
      return failureValue;
    }
  }
};
