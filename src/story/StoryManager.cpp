/*
 * Runs one story dialogue at a time, from its request until the player is back. StartDialog clears
 * what the last one left and waits for the garden; RealStartDialog loads the files, places the
 * people on the canvas and hands control to the traverser, which gets OnDialogFinish as its end.
 * From there the notebook takes the finished task, and its callback leads through OnServerResponse
 * to Return, which closes the screen and raises the event. InitializeCanvas has to come before
 * StartDialog, because both the beginning and the end need the canvas.
 */
#include "story/StoryManager.h"

#include <SDL_keycode.h>

#include <cmath>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/Input.h"
#include "engine/SceneObject.h"
#include "engine/Timer.h"
#include "framework/DeveloperModeBehaviour.h"
#include "net/StatsManager.h"
#include "player/SolitaireEventsSender.h"
#include "screens/StateMachineManager.h"
#include "screens/UIConnectedState.h"
#include "story/GardenManager.h"
#include "story/NotebookManager.h"
#include "story/StoryEnded.h"
#include "story/dialogue/Character.h"
#include "story/dialogue/DialogTraverser.h"
#include "story/dialogue/DialogueKeeper.h"
#include "story/dialogue/DialogueState.h"
#include "story/dialogue/PropsRepository.h"

DESCRIBE(StoryEnded)
DESCRIBE(StoryManager, charactersRepo, probsRepo, transitions, dialogFinishedEvent,
    DebugDialogueName, useTranslationsForDialogues)

StoryManager::StoryManager() = default;
StoryManager::~StoryManager() = default;

void StoryManager::Validate() const {
  if (!charactersRepo) throw std::runtime_error("Characters repo is not assigned");
  if (!transitions) throw std::runtime_error("transitions is not assigned");
  if (!probsRepo) throw std::runtime_error("probs repo is not assigned");
}

void StoryManager::InitializeCanvas(DialogueStateConnector& connector) {
  currentCanvas = connector;
}

void StoryManager::OnClick() {
  // A tap goes to the node that is current now. While the garden opens there is no traverser yet,
  // and after the end the last node isn't asked again.
  if (traverser && !traverser->isDialogFinished) traverser->currentNode->action->OnClick();
}

void StoryManager::SkipAction() {
  if (traverser) traverser->FinishDialogue();
}

void StoryManager::SetActiveEventEater(bool active) {
  if (currentCanvas) currentCanvas->SetActiveEventEater(active);
}

void StoryManager::SetDecorationEventEaterActive(bool active) {
  if (currentCanvas) currentCanvas->SetDecorationEventEaterActive(active);
}

// The hub's controls make room, and come back.
void StoryManager::ShowMainHub(bool on) {
  const State* hub = TheScreens().GetStateInstance("MainHubState", true);
  if (!hub) return;
  static_cast<const UILayoutState*>(hub)->instantiatedTemplate->Get<Animator>().Trigger(
      on ? "Show" : "Hide");
}

// For who writes stories: the space key tells one again.
void StoryManager::Update() {
  if (!DeveloperModeBehaviour::get()->isDeveloper) return;
  if (!App::State<Input>().WasPressed(SDLK_SPACE)) return;
  TheScreens().PopState();
  TheScreens().PushState<DialogueState>(
      std::make_shared<DialogueStateParameter>(DebugDialogueName, Camera::Main()));
}

// ---- Beginning

void StoryManager::StartDialog(const std::string& dialog, Ref<Camera> toBlur) {
  isStoryPlaying = true;
  Get<StatsManager>()->SetCurrentMode(GameMode::Dialogue);
  // Dropped before the garden is asked for: taps and skips find nothing while it opens, and the
  // old traverser is gone before RealStartDialog replaces the dialogue that it was given.
  traverser = nullptr;
  preparedCharacters.clear();
  ShowMainHub(false);
  Get<NotebookManager>()->recentlyAddedTasks.clear();
  dialogName = dialog;
  Get<GardenManager>()->ShowGarden(Do([this, toBlur] { RealStartDialog(toBlur); }));
}

void StoryManager::RealStartDialog(Ref<Camera> toBlur) {
  dialogStartTime = App::Current().realNow;
  currentDialog = DialogueEngine::DialogueKeeper::LoadDialogFiles(dialogName);
  // With no dialogue loaded the usual end runs at once, so the notebook still hears of the task
  // and the screen still closes.
  if (!currentDialog) return OnDialogFinish();

  currentDialog->Init(*currentCanvas);
  currentCanvas->BackgroundAction(currentDialog->startingBackground, {.camera = toBlur});
  for (const std::string& name : currentDialog->GetCharactersNeeded()) {
    DialogueEngine::Character* character = charactersRepo->GetCharacter(name);
    // Somebody unknown is left out of the map, and the dialogue is started without him.
    if (!character) continue;
    character->Owner().SetParent(&currentCanvas->Owner());
    character->Owner().SetActive(false);  // until his turn comes
    preparedCharacters[name] = character;
  }
  traverser = std::make_unique<DialogueEngine::DialogTraverser>();
  traverser->Init(*currentDialog, Do(&StoryManager::OnDialogFinish), preparedCharacters);
  currentCanvas->OnStoryStart();
  traverser->StartDialog();
}

// ---- The end, also of a dialogue that could not begin

void StoryManager::OnDialogFinish() {
  lastDialogueDuration = App::Current().realNow - dialogStartTime;
  isStoryPlaying = false;
  Get<StatsManager>()->SetCurrentMode(GameMode::MainHub);
  currentCanvas->OnStoryEnd();
  Get<NotebookManager>()->OnTaskFinished(Do(&StoryManager::OnServerResponse));
  Get<GardenManager>()->TryToChangeGarden();
  SendDialogueFunnelEvent(dialogName);
}

void StoryManager::SendDialogueFunnelEvent(const std::string& dialogue) {
  const std::pair<const char*, StartupFunnelActionType> steps[] = {
      {"play", StartupFunnelActionType::FINISHED_FIRST_DIALOGUE},
      {"play B", StartupFunnelActionType::FINISHED_SECOND_DIALOGUE},
      {"e1_gate", StartupFunnelActionType::FINISHED_THIRD_DIALOGUE}};
  for (const auto& [name, step] : steps) {
    if (dialogue == name) Get<SolitaireEventsSender>()->SendStartupFunnelEvent(step);
  }
}

void StoryManager::OnServerResponse() {
  constexpr double secondsToReturn = 0.6;
  // Read here while isEpisodeEnded still holds, as Return clears it. If another task starts by
  // itself, the hub stays hidden; otherwise it would come back just to leave again.
  const bool goesOn = !isEpisodeEnded && Get<NotebookManager>()->IsThereAutoStartTask();
  if (!goesOn) ShowMainHub(true);
  After(secondsToReturn, Do(&StoryManager::Return));
}

void StoryManager::Return() {
  if (State* screen = TheScreens().GetStateInstance(DialogueState::type, true)) {
    TheScreens().Close(*screen);
  }
  NotebookManager& notebook = *Get<NotebookManager>();
  dialogFinishedEvent->dialogName = dialogName;
  dialogFinishedEvent->isEpisodeEnded = isEpisodeEnded;
  dialogFinishedEvent->currentTask = notebook.currentTask;
  dialogFinishedEvent->Raise();
  // Cleared only after Raise, so that listeners find the task in the notebook as well as in the
  // event.
  notebook.currentTask.clear();
  // The flag belongs to one dialogue: it is reset as it is read, so the next one starts without
  // it.
  if (std::exchange(isEpisodeEnded, false)) notebook.ShowPresent();
}

// Halves go to the even neighbour.
int StoryManager::GetLastTaskTime() const {
  // In the default rounding mode 42.5 seconds give 42, and 43.5 give 44.
  return static_cast<int>(std::lrint(lastDialogueDuration));
}
