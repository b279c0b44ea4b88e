#pragma once

#include <array>
#include <utility>

// How many stars a level's points are worth. The k-th card taken in a row earns k points, so a
// perfect game of n cards earns 1 + 2 + … + n; each star wants a percentage of that.
struct StarThresholds {
  int cardsCount = 0;
  std::array<int, 3> requirements = {};  // percent for one, two and three stars

  int AvailablePoints() const { return cardsCount * (cardsCount + 1) / 2; }
  float PointsOfPercent(int percent) const {
    return static_cast<float>(AvailablePoints() * percent) / 100;
  }

  float StarPointsRequirement(int starNumber) const {
    return starNumber <= 0 ? 0 : PointsOfPercent(requirements[starNumber - 1]);
  }

  int GetHowManyStars(float points) const {
    int stars = 3;
    while (stars > 0 && points < StarPointsRequirement(stars)) --stars;
    return stars;
  }

  // The stars between which the progress bar stands: from the first to the second.
  std::pair<int, int> GetCurrentProgressStarRange(float progress) const {
    int next = 1;
    while (next <= 3 && progress >= StarPointsRequirement(next)) ++next;
    return next <= 3 ? std::pair(next - 1, next) : std::pair(3, 3);
  }
};
