#include "story/TutorialManager.h"

#include "game/MinigameManager.h"
#include "player/InitialData.h"

DESCRIBE(TutorialManager, OnInit, ReceiveFinishedTutorials)

bool TutorialManager::AreBasicTutorialsFinished() const {
  constexpr int lessons = 7;  // levels
  return Get<MinigameManager>()->levelProgress > lessons;
}
