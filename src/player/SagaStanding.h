#pragma once

#include <optional>

// What the card game has to know of the map of all levels: it asks, SagaManager keeps it up to
// date.
struct SagaStanding {
  bool hasMap = false;
  std::optional<int> replayedLevel;  // the player has won it before and chosen it again; from 0
  int stars = 0;                     // that he has won on his present level before
};
