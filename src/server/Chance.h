#pragma once

// Nobody can guess it: it decides about prizes.
int RandomBelow(int limit);

// The place of one of them. Each has a weight() of its own; none means 1.
template <class List>
int PickOne(const List& list) {
  const auto weightOf = [](const auto& each) { return each.weight() > 0 ? each.weight() : 1; };
  int all = 0;
  for (const auto& each : list) all += weightOf(each);

  int place = 0;
  for (int left = RandomBelow(all); left >= weightOf(list[place]); ++place)
    left -= weightOf(list[place]);
  return place;
}
