#pragma once

#include <vector>

#include "engine/Routine.h"
#include "framework/GameEvent.h"
#include "framework/Manager.h"

class InitialData;
class State;
class TutorialObject;

// Chooses the tutorial that helps now, if any, and opens it. Each reacts to an event of the game,
// or to the garden that opens. Who has had one is never shown it again: the device and the server
// remember that.
class TutorialManager : public Manager, public IGameEventListener {
  COMPONENT(TutorialManager, Manager)

 public:
  void Init() override;

  // ---- At the start of the game
  void OnInit();
  void ReceiveFinishedTutorials(InitialData& data);

  bool tutorialEnabled() const;  // there is somebody to be taught, and the model wants it
  bool areAllTutorialsFinished() const;
  bool AreBasicTutorialsFinished() const;  // the player knows how to play

  void StartProperTutorial(GameEvent* gameEvent);  // null: the garden has opened
  void Show(TutorialObject& tutorial);             // now, whatever it requires: for who makes it
  void CloseTutorial();                            // its screen has closed
  void FinishTutorial(bool shouldClose);           // those that were closed lately
  void EnableShowing();                            // a level is lost: whatever has helped may again

  std::vector<Ref<TutorialObject>> tutorials;  // among equally important ones the first comes first
  Ref<TutorialObject> currentTutorial;
  std::vector<Ref<TutorialObject>> passedTutorials;
  bool isTutorialOpened = false;  // from its choice until its screen has closed

 private:
  void Validate() const override;
  void OnEventRaised(GameEvent& event) override { StartProperTutorial(&event); }
  void SetCurrentTutorial(const GameEvent* gameEvent);
  void StartCurrentTutorial();
  Routine OpenCO(Ref<State> host);
  bool IsStillWanted() const;
  void LetGo();  // of whatever is locked for it
  bool AreAllTutorialsFinished() const;
  void SetAllFinished() const;

  Ref<GameEvent> tutorialClosedGameEvent;
  Ref<SceneObject> blocker;  // keeps fingers from the screen over which one is about to open
};
