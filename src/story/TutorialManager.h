#pragma once

#include "framework/Manager.h"

class GameEvent;
class InitialData;

// The tutorials. There are none yet, so all of them count as finished.
class TutorialManager : public Manager {
  COMPONENT(TutorialManager, Manager)

 public:
  void Init() override {}

  // ---- At the start of the game
  void OnInit() {}
  void ReceiveFinishedTutorials(InitialData&) {}

  bool AreBasicTutorialsFinished() const;            // the player knows how to play
  void StartProperTutorial(GameEvent* gameEvent) {}  // null: the garden has opened

  bool isTutorialOpened = false;
};
