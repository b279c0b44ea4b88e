#include "hub/StoryGameplayManager.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Preferences.h"
#include "framework/GameEvent.h"
#include "game/LoadLevelState.h"
#include "game/MinigameManager.h"
#include "hub/MainHubState.h"
#include "model/ModelManager.h"
#include "model/TutorialModule.h"
#include "presentation/ScreenEffectsManager.h"
#include "screens/StateMachineManager.h"
#include "story/EpisodeConfig.h"
#include "story/GardenManager.h"
#include "story/NotebookManager.h"
#include "story/StoryEnded.h"
#include "story/TutorialManager.h"

DESCRIBE(StoryGameplayManager, winFirstTimeEvent, debugTask, OnStoryEnded)

namespace {

// Tasks whose dialogues have the same name.
constexpr const char* firstTask = "play";
constexpr const char* secondTask = "play B";
constexpr const char* firstLevel = "tut0_noCheater";

// What has been done.
constexpr const char* firstStoryDone = "firstStoryDone";
constexpr const char* firstLevelDone = "firstLevelPlayed";
constexpr const char* secondStoryDone = "secondStoryDone";

bool IsDone(const char* step) { return App::Current().preferences().GetInt(step) == 1; }
void SetDone(const char* step) { App::Current().preferences().SetInt(step, 1); }

bool IsTaught() { return ModelManager::GetModule<TutorialModule>()->IsTutorialEnabled(); }

}  // namespace

// ---- Where the player begins

void StoryGameplayManager::OpenFirstScreen() {
  GoOnWithStory();
  OfferDebugTask();  // not before: it doesn't change where the player begins
}

void StoryGameplayManager::GoOnWithStory() {
  NotebookManager& notebook = *Get<NotebookManager>();
  if (notebook.HasPresent()) {
    GameplayManager::OpenFirstScreen();
    return notebook.ShowPresent();
  }
  if (notebook.IsAutoTaskAvaliable()) return notebook.PlayStory(notebook.currentTaskConfig);
  if (notebook.IsAutoDialogueAvaliable()) return notebook.PlayClosingDialogue();
  if (IsTaught()) return CheckTutorial();
  // Who isn't taught, or not any more, finds the second story in his notebook, and all others
  // behind it. An empty notebook may also mean that all have been told.
  const bool isAtBeginning = notebook.storyProgress == 0 &&
                             notebook.currentEpisodeConfig == notebook.allEpisodeConfigs.front();
  if (isAtBeginning && !notebook.AreTasksAvailable()) notebook.AddTask(secondTask, true);
  GameplayManager::OpenFirstScreen();
}

void StoryGameplayManager::OfferDebugTask() const {
  NotebookManager& notebook = *Get<NotebookManager>();
  const bool isOffered = std::ranges::count(notebook.avaliableTasks, debugTask) > 0;
  if (!debugTask.empty() && !isOffered) notebook.AddTask(debugTask, true);
}

// Who has come further isn't told the beginning again: he was on another device, or has closed the
// game in the very moment when a step was done.
void StoryGameplayManager::TakeOverProgress() const {
  const int wonLevels = TheLevel().levelProgress;
  const auto& tasks = Get<NotebookManager>()->avaliableTasks;
  const bool isPastIntroduction = std::ranges::any_of(tasks,
      [this](const std::string& id) { return id != debugTask && !TaskConfig::IsIntroTask(id); });
  if (wonLevels > 0 || !std::ranges::count(tasks, firstTask)) SetDone(firstStoryDone);
  if (wonLevels > 0) SetDone(firstLevelDone);
  if (wonLevels > 1 || isPastIntroduction) SetDone(secondStoryDone);
}

void StoryGameplayManager::CheckTutorial() {
  TakeOverProgress();
  if (!IsDone(firstStoryDone)) return PlayStory(firstTask);
  if (!IsDone(firstLevelDone)) return LoadFirstLevel();
  if (!IsDone(secondStoryDone)) return PlaySecondTutorialStory();
  GameplayManager::OpenFirstScreen();
}

void StoryGameplayManager::PlayStory(const std::string& task) {
  NotebookManager& notebook = *Get<NotebookManager>();
  notebook.PlayStory(notebook.GetTaskConfig(task));
}

void StoryGameplayManager::LoadFirstLevel() {
  SetDone(firstStoryDone);
  Get<GardenManager>()->LeaveGarden();
  LoadLevelState::Play(firstLevel, 1);
}

void StoryGameplayManager::PlaySecondTutorialStory() {
  Get<NotebookManager>()->AddTask(secondTask, true);
  PlayStory(secondTask);
}

// ---- What follows

bool StoryGameplayManager::CheckIfAllAutoStatesAreDone() const {
  return IsDone(firstStoryDone) && IsDone(firstLevelDone) && IsDone(secondStoryDone);
}

void StoryGameplayManager::OnStoryEnded(StoryEnded& story) {
  if (IsTaught() && !CheckIfAllAutoStatesAreDone()) {
    if (story.dialogName == firstTask && !IsDone(firstStoryDone)) return LoadFirstLevel();
    if (story.dialogName == secondTask) SetDone(secondStoryDone);
  }
  if (!story.isEpisodeEnded && Get<NotebookManager>()->CheckIfNotebookIsEmpty()) return;
  if (!TheScreens().IsStateInStack(MainHubState::type)) GameplayManager::OpenFirstScreen();
}

void StoryGameplayManager::OnLevelEnded() {
  if (!IsTaught() || IsDone(secondStoryDone)) return GameplayManager::OnLevelEnded();
  SetDone(firstLevelDone);
  TheScreens().PopState();
  ShowFirstWinCO();
}

bool StoryGameplayManager::IsFirstWinTaught() const {
  return IsTaught() && !IsDone(firstLevelDone) && !IsDone(secondStoryDone);
}

// A tutorial leads on from the garden. Who has had it, on another device, hears the story at once.
Routine StoryGameplayManager::ShowFirstWinCO() {
  Get<GardenManager>()->ShowGarden();
  while (TheScreens().currentState()) co_await NextFrame();
  winFirstTimeEvent->Raise();
  if (Get<TutorialManager>()->isTutorialOpened) co_return;
  Get<ScreenEffectsManager>()->HandOverKey(
      Vec3(0), Do(&StoryGameplayManager::PlaySecondTutorialStory));
}
