/*
 * Takes the player from task to task: a task becomes the current one, its dialogue plays, and at
 * the end it is closed here, reported to the server and replaced by the tasks in the answer.
 * SetNotebook has to run before OnInit, which works on the episode found there. The list of
 * available tasks changes at once on the device, and an answer that brings a list overwrites it.
 * Looking up a task can switch the episode as well. A closing dialogue or a present that still
 * waits lies in the preferences, to outlast a restart.
 */
#include "story/NotebookManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "framework/GameEvent.h"
#include "framework/RuntimePlayerSettings.h"
#include "net/NetworkManager.h"
#include "net/ResourcesManager.h"
#include "player/CurrencyManager.h"
#include "player/InitialData.h"
#include "player/LeagueStanding.h"
#include "player/SolitaireEventsSender.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"
#include "story/EpisodeConfig.h"
#include "story/GardenManager.h"
#include "story/StoryManager.h"
#include "story/VersionUpdater.h"
#include "story/dialogue/DialogueState.h"
#include "story/notebook/EpisodeFinishedState.h"

DESCRIBE(NotebookManager, firstDay, allEpisodeConfigs, keyUsedEvent, SetNotebook, OnInit)

namespace {

constexpr const char* closedTasksKey = "Closed Tasks";
constexpr const char* storyProgressKey = "Story Progress";
// An empty text means that no closing dialogue waits, while the key below has to be deleted:
// HasPresent asks whether it exists, not what it holds.
constexpr const char* lastDialogueKey = "last dialogue";        // that closes an episode
constexpr const char* finishedEpisodeKey = "finished episode";  // whose present waits

Preferences& Stored() { return App::Current().preferences(); }

bool IsIn(const std::vector<std::string>& list, const std::string& id) {
  return std::ranges::find(list, id) != list.end();
}

const std::string& IdOf(const Ref<EpisodeConfig>& episode) { return episode->episodeId; }

std::vector<std::string> ReadClosedTasks() {
  const std::string text = Stored().GetString(closedTasksKey);
  std::vector<std::string> tasks;
  if (text.empty()) return tasks;
  try {
    FromJson(text, closedTasksKey, tasks);
  } catch (const std::exception& error) {
    LogWarning(error.what());  // what was finished isn't ticked off, nothing more
    tasks.clear();
  }
  return tasks;
}

}  // namespace

void NotebookManager::Validate() const {
  if (!keyUsedEvent) throw std::runtime_error("Key used event is not assigned");
  for (const Ref<EpisodeConfig>& episode : allEpisodeConfigs) {
    if (!episode) throw std::runtime_error("There is an episode config missing");
  }
}

// ---- At the start of the game

void NotebookManager::SetNotebook(InitialData& data) {
  storyProgress = Stored().GetInt(storyProgressKey);
  closedTasks = ReadClosedTasks();
  avaliableTasks.assign(data->availabletasks().begin(), data->availabletasks().end());
  currentEpisode = data->currentepisode().empty() ? firstDay : data->currentepisode();
  Get<ResourcesManager>()->isInFirstEpisode = currentEpisode == firstDay;
  for (const Ref<EpisodeConfig>& episode : allEpisodeConfigs) {
    if (episode->episodeId != currentEpisode) continue;
    currentEpisodeConfig = episode;
    Get<ResourcesManager>()->requiredBundles = episode->reguiredBundlesNames;
  }
}

void NotebookManager::OnInit() {
  if (!currentEpisodeConfig) return LogError("There is no episode " + currentEpisode);
  // The server has not heard that its last task is done: its end is still to come.
  if (IsIn(avaliableTasks, currentEpisodeConfig->tasks.back()->id)) {
    // Neither the closing dialogue nor the present may come before the task is done, so both are
    // dropped; RememberEpisodeEnd sets them again.
    Stored().SetString(lastDialogueKey, "");
    OnPresentCollected();
  }
  // On a new device, or when the server didn't hear of the new episode, its first task leads there.
  const std::vector<std::string> tasks = OfferedTasks();
  // This is true for an empty list too, which tells nothing of the place; hence the second test
  // below. GetTaskConfig is called there for its side effect, the change to the episode that has
  // the task.
  const bool isElsewhere = std::ranges::none_of(
      tasks, [this](const std::string& id) { return bool(currentEpisodeConfig->FindTask(id)); });
  if (isElsewhere && !tasks.empty()) GetTaskConfig(tasks.front());
  SetEpisodeRewards(currentEpisodeConfig);
  HandlePlayerOutOfContent(true);
  ConvertGame();
}

void NotebookManager::ConvertGame() {
  if (NetworkManager::CompareVersions(RuntimePlayerSettings::AppVersion(), "1.106") != -1) return;
  Get<NetworkManager>()->TasksGraphRequest(Do(&NotebookManager::OnTasksGraph));
}

void NotebookManager::OnTasksGraph(const messages::TasksGraphResponse& graph) {
  const auto idsOf = [](const EpisodeConfig& episode) {
    VersionUpdater::Ids ids;
    for (const Ref<TaskConfig>& task : episode.tasks) ids.push_back(task->id);
    return ids;
  };
  const auto current = std::ranges::find(allEpisodeConfigs, currentEpisodeConfig);
  const bool hasNext = current != allEpisodeConfigs.end() && current + 1 != allEpisodeConfigs.end();
  const VersionUpdater::Ids finished =
      VersionUpdater::UpdateTo106(graph, idsOf(*currentEpisodeConfig),
          hasNext ? idsOf(**(current + 1)) : VersionUpdater::Ids(), avaliableTasks);

  messages::SynchronizeStoryTasksNotification notification;
  notification.mutable_finishedtasks()->Assign(finished.begin(), finished.end());
  Get<NetworkManager>()->SendNotification(notification);
}

// ---- Questions

std::vector<std::string> NotebookManager::OfferedTasks() const {
  // Works on a copy: the opening stays in avaliableTasks, so HandlePlayerOutOfContent still counts
  // it as something to do.
  std::vector<std::string> tasks = avaliableTasks;
  std::erase_if(tasks, TaskConfig::IsOpening);
  return tasks;
}

bool NotebookManager::AreTasksAvailable() const { return !OfferedTasks().empty(); }

bool NotebookManager::IsTaskAvaliable(const std::string& id) const {
  return IsIn(avaliableTasks, id) || isTaskClosed(id);
}

bool NotebookManager::isTaskClosed(const std::string& id) const { return IsIn(closedTasks, id); }

// Not a mere question: on true the task has become the current one, and the look-up may have
// changed the episode. Two offered tasks give false, even if one of them starts by itself.
bool NotebookManager::IsAutoTaskAvaliable() {
  const std::vector<std::string> tasks = OfferedTasks();
  const Ref<TaskConfig> task = tasks.size() == 1 ? GetTaskConfig(tasks.front()) : nullptr;
  if (!task || !task->autoStart) return false;
  SetCurrentTask(task);
  return true;
}

bool NotebookManager::IsAutoDialogueAvaliable() const {
  return !Stored().GetString(lastDialogueKey).empty();
}

// ---- Tasks

Ref<TaskConfig> NotebookManager::GetTaskConfig(const std::string& id) {
  // The current episode comes first, so a task that it has doesn't lead away from it. For one of
  // another episode, the change is made before the task is returned.
  if (currentEpisodeConfig) {
    if (const Ref<TaskConfig> task = currentEpisodeConfig->FindTask(id)) return task;
  }
  for (const Ref<EpisodeConfig>& episode : allEpisodeConfigs) {
    if (!episode->CheckIfHasTask(id)) continue;
    ChangeCurrentEpisode(*episode);
    return episode->FindTask(id);
  }
  LogError("No episode has the task " + id);
  return nullptr;
}

void NotebookManager::SetCurrentTask(const Ref<TaskConfig>& task) {
  currentTaskConfig = task;
  currentTask = task->id;
}

void NotebookManager::PlayStory(const Ref<TaskConfig>& task) {
  // Comes before the push, so that the current task and, for an episode's last one, isEpisodeEnded
  // are set when the dialogue begins.
  OnStoryStart(task);
  TheScreens().PushState<DialogueState>(
      std::make_shared<DialogueStateParameter>(task->dialogueName, Camera::Main()));
}

void NotebookManager::OnStoryStart(const Ref<TaskConfig>& task) {
  SetCurrentTask(task);
  if (currentEpisodeConfig->IsLastTask(task->id)) Get<StoryManager>()->isEpisodeEnded = true;
}

void NotebookManager::AddTaskToShowOnMainHub(const std::string& id) {
  if (const Ref<TaskConfig> task = GetTaskConfig(id)) recentlyAddedTasks.push_back(task);
}

// The task is added on the device without waiting, and not twice. If the server is told, its
// answer replaces the list; the second callback brings no answer, so it just plays a scheduled
// task.
void NotebookManager::AddTask(const std::string& id, bool send) {
  if (!IsIn(avaliableTasks, id)) avaliableTasks.push_back(id);
  if (!send) return;
  Get<NetworkManager>()->AddNewAvaliableTask(
      id, {Do(&NotebookManager::OnTaskAdded), Do(&NotebookManager::PlayScheduledTask)});
}

void NotebookManager::OnTaskAdded(const messages::AvailableTasksResponse& answer) {
  avaliableTasks.assign(answer.taskid().begin(), answer.taskid().end());
  PlayScheduledTask();
  // OnTaskFinished has left this text in place when a closing dialogue announced tasks; now the
  // server knows of them.
  Stored().SetString(lastDialogueKey, "");
}

void NotebookManager::PlayScheduledTask() {
  // The flag is cleared before the story starts, so one schedule plays once, whichever callback
  // comes.
  if (std::exchange(isAutoTaskScheduled, false)) PlayStory(currentTaskConfig);
}

Ref<TaskConfig> NotebookManager::GetAutoStartConfig() const {
  const bool isWaiting = std::ranges::any_of(avaliableTasks, [this](const std::string& id) {
    const Ref<TaskConfig> task = currentEpisodeConfig->FindTask(id);
    return task && task->autoStart;
  });
  return isWaiting ? currentEpisodeConfig->GetAutoStartTask(currentTask) : nullptr;
}

bool NotebookManager::IsThereAutoStartTask() const { return bool(GetAutoStartConfig()); }

bool NotebookManager::CheckIfNotebookIsEmpty() {
  const Ref<TaskConfig> next = GetAutoStartConfig();
  if (!next) return false;
  // The task and the flag are set before the request, because its callbacks play currentTaskConfig
  // when they find the flag.
  SetCurrentTask(next);
  isAutoTaskScheduled = true;
  AddTask(next->id, true);
  return true;
}

// ---- The end of a dialogue

std::vector<std::string> NotebookManager::IdsOfNewTasks() const {
  std::vector<std::string> ids;
  for (const Ref<TaskConfig>& task : recentlyAddedTasks) ids.push_back(task->id);
  return ids;
}

void NotebookManager::OnTaskFinished(Action answered) {
  GardenManager& garden = *Get<GardenManager>();
  const std::vector<std::string> newTasks = IdsOfNewTasks();
  // PlayClosingDialogue leaves no current task. Then there is nothing to close: the garden is
  // saved, the new tasks are sent one by one, and the caller goes on without waiting for them.
  if (currentTask.empty()) {
    garden.Save();
    for (const std::string& task : newTasks) AddTask(task, true);
    // Else it is told again at the next start, if the server should not hear of what follows.
    if (newTasks.empty()) Stored().SetString(lastDialogueKey, "");
    if (prevoiusEpisodeConfig) ResetStoryProgress();
    return answered();
  }
  CloseTask();
  std::erase(avaliableTasks, currentTask);
  // Added on the device alone, since the request below carries them together with the finished
  // task.
  for (const std::string& task : newTasks) AddTask(task, false);
  RememberEpisodeEnd();  // the answer may get lost
  const auto take = [this, answered](const messages::TaskFinishedResponse& answer) {
    OnTaskFinishedResponse(answer);
    answered();
  };
  // The caller goes on after the answer, through the second callback or, when nothing was asked,
  // through the line below. With an answer, the new list and the stars are in place before that.
  const bool isAsked = Get<NetworkManager>()->OnTaskFinished(
      garden.GetGardensJson(), newTasks, currentTask, currentEpisode, {Do(take), answered});
  if (!isAsked) answered();
}

void NotebookManager::CloseTask() {
  const int seconds = Get<StoryManager>()->GetLastTaskTime();
  const int price = currentTaskConfig ? currentTaskConfig->Price() : 0;
  Get<SolitaireEventsSender>()->SendQuestFinishedStat(
      0, Get<CurrencyManager>()->coinsAmount, currentTask, -price, seconds);
  // A task waits to be ticked off once at most, and an intro task not at all.
  // OnTaskFinishedResponse saves the list.
  const bool isTickedOff = !TaskConfig::IsIntroTask(currentTask) && !isTaskClosed(currentTask);
  if (isTickedOff) closedTasks.push_back(currentTask);
}

void NotebookManager::OnTaskFinishedResponse(const messages::TaskFinishedResponse& answer) {
  const int price = currentTaskConfig ? currentTaskConfig->Price() : 0;
  // Stars count once the server has answered: 4 spent and a price of 3 make 7, and the event is
  // raised three times. The new list has to be in place before HandlePlayerOutOfContent, which
  // asks whether it is empty.
  storyProgress += price;
  avaliableTasks.assign(answer.tasks().begin(), answer.tasks().end());
  HandlePlayerOutOfContent(false);
  Stored().SetInt(storyProgressKey, storyProgress);
  SaveClosedTasks();
  for (int star = 0; star < price; ++star) keyUsedEvent->Raise();
}

void NotebookManager::RememberEpisodeEnd() const {
  // Cleared first, so a task in the middle of an episode leaves no closing dialogue behind. A
  // present that still waits is not touched.
  Stored().SetString(lastDialogueKey, "");
  // The dialogue may have led into the next episode already.
  for (const Ref<EpisodeConfig>& episode : {currentEpisodeConfig, prevoiusEpisodeConfig}) {
    if (!episode || !episode->IsLastTask(currentTask)) continue;
    Stored().SetString(lastDialogueKey, episode->afterEpisodeEndDialog);
    Stored().SetString(finishedEpisodeKey, episode->episodeId);
  }
}

void NotebookManager::OnTaskClosed(const std::string& id) {
  std::erase(closedTasks, id);
  SaveClosedTasks();
}

void NotebookManager::SetLockOnTasks(const std::string& id, bool shouldLock) {
  // FindTask and not GetTaskConfig, so a lock on a task from elsewhere does nothing instead of
  // changing the episode.
  const Ref<TaskConfig> task = currentEpisodeConfig ? currentEpisodeConfig->FindTask(id) : nullptr;
  if (task) task->isLocked = shouldLock;
}

void NotebookManager::SaveClosedTasks() const {
  Stored().SetString(closedTasksKey, ToJson(closedTasks));
}

// ---- Episodes

void NotebookManager::ChangeCurrentEpisode(EpisodeConfig& episode) {
  // Has to be kept before it is replaced. While it is set, GetCountProgress gives 0; the stored
  // stars are reset later, when the notebook opens or the closing dialogue ends.
  prevoiusEpisodeConfig = currentEpisodeConfig;
  currentEpisodeConfig = episode;
  currentEpisode = episode.episodeId;
  SetEpisodeRewards(currentEpisodeConfig);
  Get<ResourcesManager>()->requiredBundles = episode.reguiredBundlesNames;
  Get<ResourcesManager>()->DownloadRequierdGardens();
}

void NotebookManager::SetEpisodeRewards(const Ref<EpisodeConfig>& episode, Action then) {
  const auto take = [episode, then](const messages::EpisodeRewardsResponse& answer) {
    episode->hasReward = answer.rewards_size() > 0;
    episode->rewards.clear();
    for (const auto& reward : answer.rewards()) {
      const Ref<Reward> known = Get<CurrencyManager>()->GetDailyDealReward(reward.reward());
      // The first one is the main one, whatever its amount; others of 0 are none.
      const bool counts = episode->rewards.empty() || reward.amount() != 0;
      // Known rewards with amounts 0, 0 and 5 leave 0 and 5. If the first is unknown, the next
      // known one takes its place, since the list is still empty then.
      if (known && counts) episode->rewards.push_back({reward.amount(), known});
    }
    then();
  };
  const auto takeKnown = [episode, then] {
    // Without an answer, an earlier one still serves. If that had no reward, nothing follows, and
    // ShowPresent leaves the present waiting.
    if (episode->hasReward) then();
  };
  Get<NetworkManager>()->GetEpisodeFinishRewards(episode->episodeId, {Do(take), Do(takeKnown)});
}

void NotebookManager::CheckIfPreviousEpisodeWasFinished() {
  if (std::exchange(prevoiusEpisodeConfig, nullptr)) ResetStoryProgress();
}

float NotebookManager::GetCountProgress() const {
  if (prevoiusEpisodeConfig || !currentEpisodeConfig) return 0;
  // The last episode is full once no task is offered, whatever was spent. Otherwise 6 stars of 8
  // give 0.75, more than 8 give 1, and an episode without prices gives 0.
  const bool isAllTold = !AreTasksAvailable() && currentEpisodeConfig == allEpisodeConfigs.back();
  if (isAllTold) return 1;
  int all = 0;
  for (const Ref<TaskConfig>& task : currentEpisodeConfig->tasks) all += task->Price();
  return all == 0 ? 0 : std::min(1.0f, static_cast<float>(storyProgress) / static_cast<float>(all));
}

void NotebookManager::ResetStoryProgress() {
  storyProgress = 0;
  Stored().SetInt(storyProgressKey, 0);
}

std::vector<RewardWrapper> NotebookManager::RewardsOf(const std::string& episodeId) const {
  const auto episode = std::ranges::find(allEpisodeConfigs, episodeId, IdOf);
  return episode == allEpisodeConfigs.end() ? std::vector<RewardWrapper>() : (*episode)->rewards;
}

bool NotebookManager::HasPresent() const { return Stored().HasKey(finishedEpisodeKey); }
void NotebookManager::OnPresentCollected() { Stored().DeleteKey(finishedEpisodeKey); }

void NotebookManager::ShowPresent() {
  const auto finished =
      std::ranges::find(allEpisodeConfigs, Stored().GetString(finishedEpisodeKey), IdOf);
  if (finished == allEpisodeConfigs.end()) return OnPresentCollected();
  // The episode is copied out of the list for the answer that comes later. If there is a reward,
  // the key stays, and the present waits until OnPresentCollected is called.
  SetEpisodeRewards(*finished, Do([this, episode = *finished] {
    if (!episode->hasReward) return OnPresentCollected();
    recentlyAddedTasks.clear();  // whatever comes behind the present tells of them
    TheScreens().EnqueueState("MainHubState", Do([id = episode->episodeId] {
      TheScreens().PushState<EpisodeFinishedState>(
          std::make_shared<EpisodeFinishedStateParameter>(id));
    }));
  }));
}

void NotebookManager::PlayClosingDialogue() {
  // Without a current task, OnTaskFinished takes its short way at the end. The stored text isn't
  // cleared here, so a dialogue that is broken off can come again.
  currentTaskConfig = nullptr;
  currentTask.clear();
  TheScreens().PushState<DialogueState>(std::make_shared<DialogueStateParameter>(
      Stored().GetString(lastDialogueKey), Camera::Main()));
}

void NotebookManager::HandlePlayerOutOfContent(bool isInit) {
  const Ref<TaskConfig> more = currentEpisodeConfig->TaskToAddWhenOutOfContent;
  const bool isLastEpisode = currentEpisodeConfig == allEpisodeConfigs.back();
  const bool goesOn = !isInit && currentEpisodeConfig->GetAutoStartTask(currentTask);
  // A task that starts by itself, an available one or levels of his own still give the player
  // something to do. The list includes the opening here.
  const bool isBusy =
      goesOn || !avaliableTasks.empty() || App::State<LeagueStanding>().hasOwnLevels;
  if (!more || isLastEpisode || isBusy) return;
  Get<ResourcesManager>()->DontDownloadgardens();
  AddTask(more->id, true);
}
