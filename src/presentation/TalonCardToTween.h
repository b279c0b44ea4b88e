#pragma once

#include "engine/Hold.h"
#include "presentation/TweeningConfigsSet.h"

class BoardCard;

// A reward card that flies into the talon, or waits for its turn.
struct TalonCardToTween {
  bool isMoving() const { return !flight.IsFree(); }

  // What its flight is to end with. It counts as moving until then, also when the flight is
  // dropped.
  Action TakeOff(SceneObject& card) const {
    return Action(card, [callback = callback, moving = flight.Take()] { callback(); });
  }

  Ref<TweeningConfigsSet> set;
  Ref<BoardCard> boardCard;
  int taloonIndex = 0;  // where it lands, counted from the top
  Vec3 spawnPos{0};     // where it starts, in the world
  float interval = 0;   // seconds until the next one may start
  Action callback;
  HoldCounter flight;
};
