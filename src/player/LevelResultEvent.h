#pragma once

#include "framework/GameEvent.h"

// A level has ended, and the server is about to be told.
class LevelResultEvent : public GameEvent {
  COMPONENT(LevelResultEvent, GameEvent)

 public:
  bool won = false;
};
