#pragma once

#include <string>

#include "framework/GameEvent.h"

// A dialogue has ended, the server knows, and its screen has closed.
class StoryEnded : public GameEvent {
  COMPONENT(StoryEnded, GameEvent)

 public:
  std::string dialogName;
  bool isEpisodeEnded = false;
  std::string currentTask;  // none when the dialogue belonged to no task
};
