#pragma once

#include <stdexcept>
#include <vector>

#include "engine/Ref.h"

// For Validate, where assets or components are found by what `id` points to: a second one with the
// same would never be.
template <class T, class Id>
void NeedDistinct(const std::vector<Ref<T>>& all, Id T::*id) {
  for (size_t i = 0; i < all.size(); ++i) {
    for (size_t j = 0; j < i; ++j) {
      if ((*all[i]).*id != (*all[j]).*id) continue;
      throw std::runtime_error(all[i]->Name() + " has the same id as " + all[j]->Name());
    }
  }
}
