#pragma once

#include "framework/Manager.h"

// Plays the dialogues of the story. There are none yet.
class StoryManager : public Manager {
  COMPONENT(StoryManager, Manager)

 public:
  void Init() override {}

  bool isStoryPlaying = false;
  bool isEpisodeEnded = false;  // by the dialogue that plays or played last
  bool wasEpisodeSwitched = false;
};
