#pragma once

#include <stdexcept>
#include <vector>

#include "engine/Ref.h"

// For Validate, where assets are found by what `id` points to: a second one with the same would
// never be.
template <class T, class Id>
void NeedDistinct(const std::vector<Ref<T>>& assets, Id T::*id) {
  for (size_t i = 0; i < assets.size(); ++i) {
    for (size_t j = 0; j < i; ++j) {
      if ((*assets[i]).*id != (*assets[j]).*id) continue;
      throw std::runtime_error(assets[i]->name + " has the same id as " + assets[j]->name);
    }
  }
}
