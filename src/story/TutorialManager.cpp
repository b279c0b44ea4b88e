/*
 * Carries one tutorial at a time from its choice to its end. An event, or null for the garden,
 * enters StartProperTutorial; SetCurrentTutorial picks the candidate, StartCurrentTutorial locks
 * the screen beneath it, and OpenCO pushes the TutorialState once that screen is on top.
 * CloseTutorial unlocks and puts it among passedTutorials, where it waits for FinishTutorial.
 * isTutorialOpened guards all of this: while it is set, currentTutorial must not change, since the
 * waiting routine and LetGo work with it.
 */
#include "story/TutorialManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Canvas.h"
#include "engine/Distinct.h"
#include "engine/Image.h"
#include "engine/Preferences.h"
#include "engine/Widget.h"
#include "game/MinigameManager.h"
#include "model/ModelManager.h"
#include "model/TutorialModule.h"
#include "net/NetworkManager.h"
#include "player/InitialData.h"
#include "player/TutorialProgress.h"
#include "protocol/Messages.h"
#include "screens/CanvasManager.h"
#include "screens/StateMachineManager.h"
#include "story/tutorial/TutorialState.h"

DESCRIBE(TutorialManager, tutorials, tutorialClosedGameEvent, OnInit, ReceiveFinishedTutorials,
    FinishTutorial, EnableShowing)

static constexpr const char* isFinishedKey = "Tutorial.IsFinished";

void TutorialManager::Validate() const {
  if (!tutorialClosedGameEvent) throw std::runtime_error("Tutorial closed event is missing");
  if (std::ranges::count(tutorials, nullptr)) {
    throw std::runtime_error("Tutorial object missing in items list");
  }
  NeedDistinct(tutorials, &TutorialObject::tutorialId);
}

void TutorialManager::Init() {
  for (const Ref<TutorialObject>& tutorial : tutorials) {
    if (tutorial->gameEventToReact) tutorial->gameEventToReact->RegisterListener(this);
  }
}

// ---- At the start of the game

void TutorialManager::OnInit() {
  App::State<TutorialProgress>().isTeaching = tutorialEnabled();
  if (!tutorialEnabled()) return;
  for (const Ref<TutorialObject>& tutorial : tutorials) tutorial->Init();
  SetAllFinished();
}

// What was learned on another device counts here, and what the server hasn't heard it hears now.
void TutorialManager::ReceiveFinishedTutorials(InitialData& data) {
  // A merge in both directions: if the device has finished A and B and the server knows B and C,
  // then B and C are set done here and A is sent.
  const auto& finished = data->tutorials();
  for (const Ref<TutorialObject>& tutorial : tutorials) {
    if (std::ranges::find(finished, tutorial->tutorialId) != finished.end()) {
      tutorial->SetDone();
    } else if (tutorial->isDone()) {
      Get<NetworkManager>()->SendTutorialFinished(tutorial->tutorialId);
    }
  }
  if (tutorialEnabled()) SetAllFinished();
}

// ---- Questions

bool TutorialManager::tutorialEnabled() const {
  return !App::State<TutorialProgress>().isSwitchedOff &&
         ModelManager::GetModule<TutorialModule>()->IsTutorialEnabled();
}

bool TutorialManager::AreBasicTutorialsFinished() const {
  return TheLevel().AreBasicTutorialsFinished();
}

bool TutorialManager::AreAllTutorialsFinished() const {
  return std::ranges::all_of(
      tutorials, [](const Ref<TutorialObject>& tutorial) { return tutorial->isDone(); });
}

// The tally that SetAllFinished stored last, not a fresh count; AreAllTutorialsFinished asks the
// tutorials themselves.
bool TutorialManager::areAllTutorialsFinished() const {
  return App::Current().preferences().GetInt(isFinishedKey) == 1;
}

void TutorialManager::SetAllFinished() const {
  const bool areFinished = AreAllTutorialsFinished();
  App::State<TutorialProgress>().isFinished = areFinished;
  App::Current().preferences().SetInt(isFinishedKey, areFinished);
}

// ---- Choosing

void TutorialManager::StartProperTutorial(GameEvent* gameEvent) {
  if (isTutorialOpened || !tutorialEnabled() || TheLevel().botEnabled()) return;
  SetCurrentTutorial(gameEvent);
  if (!currentTutorial) return;
  // Asked after the choice: if the most important candidate was already shown and isn't infinite,
  // nothing opens now, even if a lesser one is waiting.
  if (!currentTutorial->wasShownAlready || currentTutorial->isInfiniteTutorial) {
    StartCurrentTutorial();
  }
}

// All that wait for such an event look at the game, so that none misses what it wants to see.
void TutorialManager::SetCurrentTutorial(const GameEvent* gameEvent) {
  currentTutorial = nullptr;
  for (const Ref<TutorialObject>& tutorial : tutorials) {
    const GameEvent* awaited = tutorial->gameEventToReact.Get();
    // Events match by exact type, not by object, and a null event matches only tutorials that
    // await none.
    const bool isCandidate =
        gameEvent ? awaited && &awaited->GetType() == &gameEvent->GetType() : !awaited;
    if (!isCandidate) continue;
    tutorial->FulfillRequirements();
    const bool isEligible = !tutorial->isDone() && !tutorial->isTutorialOpened &&
                            tutorial->AreRequirementsFulfilled(gameEvent);
    // Only a higher priority replaces the choice: of 2, 5 and 5 the second wins, and the third
    // doesn't displace it.
    const bool isBetter = !currentTutorial || tutorial->priority > currentTutorial->priority;
    if (isEligible && isBetter) currentTutorial = tutorial;
  }
}

void TutorialManager::Show(TutorialObject& tutorial) {
  if (isTutorialOpened) return;
  currentTutorial = tutorial;
  StartCurrentTutorial();
}

// ---- Opening

void TutorialManager::StartCurrentTutorial() {
  SetAllFinished();
  // Set before the delay, not when the screen opens, so that an event which comes in between can't
  // choose another tutorial.
  isTutorialOpened = true;
  const Ref<State> host = TheScreens().currentState();
  App::State<TutorialProgress>().nextHost = host;
  const auto* screen = dynamic_cast<const UILayoutState*>(host.Get());
  blocker = SceneObject::Create("Tutorial Blocker",
      screen ? screen->instantiatedTemplate.Get() : &Get<CanvasManager>()->canvas().Owner());
  blocker->Add<Image>().color.a = 0;
  blocker->Get<Widget>().FillParent();
  currentTutorial->DisableInput();
  Guarded(*currentTutorial, [this] { currentTutorial->OnAwakeActions(); });
  OpenCO(host);
}

// It lies over the screen in which it was chosen. Popups there are read first, also one that opens
// in the place of another; when the player has left that screen, it is too late.
Routine TutorialManager::OpenCO(Ref<State> host) {
  co_await Seconds(currentTutorial->delay);
  const StateMachineManager& screens = TheScreens();
  const auto isThere = [&] { return !host || screens.IsStateInStack(host->GetType()); };
  const auto isOnTop = [&] {
    return screens.currentState() == host.Get() && !screens.IsChanging();
  };
  while (isThere() && !isOnTop()) {
    if (blocker) blocker->Destroy();  // a story above it may want something there to be tapped
    co_await NextFrame();
  }
  // Given up before it opened: the input comes back, but it doesn't join passedTutorials and no
  // closed event is raised.
  if (!isThere() || !IsStillWanted()) {
    LetGo();
    co_return;
  }
  Guarded(*currentTutorial, [this] { currentTutorial->OnTutorialStarted(); });
  TheScreens().PushState<TutorialState>(std::make_shared<TutorialStateParam>(currentTutorial));
  co_await NextFrame();  // it lies there now
  App::State<TutorialProgress>().nextHost = nullptr;
  if (blocker) blocker->Destroy();
}

// The player may have been quicker: he has done already what it leads to.
bool TutorialManager::IsStillWanted() const {
  if (currentTutorial->gameEventToReact) return true;  // it has looked at the event
  // Those without an event are asked with null when they are chosen too, so the same question can
  // be put to them again after the wait.
  currentTutorial->FulfillRequirements();
  return currentTutorial->AreRequirementsFulfilled(nullptr);
}

// ---- The end

void TutorialManager::CloseTutorial() {
  if (!isTutorialOpened) return;
  // Unlocked and filed before the event is raised: a listener may start the next tutorial at once,
  // which needs isTutorialOpened to be false and overwrites currentTutorial.
  LetGo();
  passedTutorials.push_back(currentTutorial);
  SetAllFinished();
  tutorialClosedGameEvent->Raise();
}

void TutorialManager::LetGo() {
  isTutorialOpened = currentTutorial->isTutorialOpened = false;
  App::State<TutorialProgress>().nextHost = nullptr;
  currentTutorial->EnableInput();
  if (blocker) blocker->Destroy();
}

void TutorialManager::FinishTutorial(bool shouldClose) {
  // The list is emptied before the loop, so one that is closed meanwhile goes into the new list
  // and waits for the next call.
  for (const Ref<TutorialObject>& tutorial : std::exchange(passedTutorials, {})) {
    tutorial->FinishTutorial(shouldClose);
  }
}

void TutorialManager::EnableShowing() {
  // isDone stays as it is, and SetCurrentTutorial still passes over whatever is done.
  for (const Ref<TutorialObject>& tutorial : tutorials) tutorial->wasShownAlready = false;
}
