#pragma once

#include <functional>
#include <vector>

// The place of a random entry, each as likely as it is heavy; -1 when none weighs anything. It
// calls draw(min, max) once, which is to leave max out.
template <class Entry, class Draw, class Weight = std::identity>
int PickByWeight(const std::vector<Entry>& entries, Draw draw, Weight weight = {}) {
  int sum = 0;
  for (const Entry& entry : entries) sum += std::invoke(weight, entry);

  int roll = draw(1, sum + 1);
  for (size_t i = 0; i < entries.size(); ++i) {
    roll -= std::invoke(weight, entries[i]);
    if (roll <= 0) return static_cast<int>(i);
  }
  return -1;
}
