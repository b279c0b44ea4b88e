/*
 * Wraps one item in a list and tests values for emptiness.
 */
#pragma once

#include <vector>

class GenericExtensions {
 public:
  template <class T>
  static std::vector<T> AsList(T item) {
    std::vector<T> list;
    // Moving it in admits types that can't be copied.
    list.push_back(std::move(item));
    return list;
  }

  template <class T>
  static bool IsTNull(const T& item) {  // a null reference, 0, ""
    return item == T{};
  }
};
