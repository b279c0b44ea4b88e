#pragma once

#include "presentation/TweeningConfigsSet.h"

class BoardCard;

// A reward card that waits for its flight into the talon.
struct TalonCardToTween {
  Ref<TweeningConfigsSet> set;
  Ref<BoardCard> boardCard;
  int taloonIndex = 0;  // where it lands, counted from the top
  Vec3 spawnPos{0};     // where it starts, in the world
  float interval = 0;   // seconds until the next one may start
  Action callback;
};
