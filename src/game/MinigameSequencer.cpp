/*
 * Builds two parallel strings, so that entry n of the times is the wait before entry n of the
 * moves.
 */
#include "game/MinigameSequencer.h"

#include <cmath>

#include "engine/App.h"

DESCRIBE(MinigameSequencer)

void MinigameSequencer::Init() {
  gameMovesSequence.clear();
  gameTimeSequence.clear();
}

void MinigameSequencer::AddMoveToHistory(const std::string& move) {
  gameMovesSequence += move + ",";

  const double now = App::Current().realNow;
  // The first move counts as 0; later gaps round up: 0.2503 s gives 251.
  if (gameTimeSequence.empty()) lastMoveTime = now;
  const int milliseconds = static_cast<int>(std::ceil((now - lastMoveTime) * 1000));
  lastMoveTime = now;
  gameTimeSequence += std::to_string(milliseconds) + ",";
}
