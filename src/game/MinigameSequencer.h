#pragma once

#include <string>

#include "engine/Component.h"

// What the player did in this level, and when: element ids of the cards, "U" for an undo, and the
// milliseconds in between, each followed by a comma.
class MinigameSequencer : public Component {
  COMPONENT(MinigameSequencer, Component)

 public:
  void Init();
  void AddMoveToHistory(const std::string& move);
  const std::string& GetMinigameMovesSequence() const { return gameMovesSequence; }
  const std::string& GetMinigameTimeSequence() const { return gameTimeSequence; }

 private:
  std::string gameMovesSequence, gameTimeSequence;
  double lastMoveTime = 0;  // real seconds since the start
};
