#pragma once

#include <string>
#include <vector>

#include "framework/Manager.h"
#include "mechanics/Reward.h"
#include "protocol/MessageTypes.h"

class EpisodeConfig;
class GameEvent;
class InitialData;
class TaskConfig;

// The story's tasks: the player buys them with stars, each plays a dialogue, and dialogues announce
// new ones. The last task of an episode ends it. The server knows which tasks are available; what
// has been spent and what the notebook has still to tick off is kept on the device.
class NotebookManager : public Manager {
  COMPONENT(NotebookManager, Manager)

 public:
  void Init() override {}

  // ---- At the start of the game
  void SetNotebook(InitialData& data);
  void OnInit();

  bool AreTasksAvailable() const;                     // that the player can buy
  bool IsTaskAvaliable(const std::string& id) const;  // or was finished, and not shown as done yet
  bool isTaskClosed(const std::string& id) const;     // the latter alone
  bool IsAutoTaskAvaliable();                         // the only one starts by itself: it is next
  bool IsAutoDialogueAvaliable() const;               // an episode's closing one is still to come
  bool IsThereAutoStartTask() const;  // the current one leads to a task that starts by itself
  bool CheckIfNotebookIsEmpty();      // then it starts, as soon as the server knows

  // ---- A task's life
  Ref<TaskConfig> GetTaskConfig(const std::string& id);  // may lead into another episode
  void SetCurrentTask(const Ref<TaskConfig>& task);
  void PlayStory(const Ref<TaskConfig>& task);         // its dialogue begins
  void AddTaskToShowOnMainHub(const std::string& id);  // a dialogue announces it
  // The dialogue of the current task has ended, if it belongs to one. Calls back when the server
  // has answered, or when it needn't.
  void OnTaskFinished(Action answered);
  void AddTask(const std::string& id, bool send);
  void OnTaskClosed(const std::string& id);                     // the notebook has shown it as done
  void SetLockOnTasks(const std::string& id, bool shouldLock);  // of this episode, for tutorials

  // ---- An episode's life
  void CheckIfPreviousEpisodeWasFinished();  // the notebook opens: a new chapter begins at 0
  float GetCountProgress() const;            // 0 to 1 of the episode's stars
  void ResetStoryProgress();
  std::vector<RewardWrapper> RewardsOf(const std::string& episodeId) const;

  // Its last task is done: there is a present in the garden, then its closing dialogue. Both wait
  // until the player has had them, also over a restart.
  bool HasPresent() const;
  void ShowPresent();  // as soon as the server has said what it is
  void OnPresentCollected();
  void PlayClosingDialogue();

  std::vector<Ref<EpisodeConfig>> allEpisodeConfigs;  // in their order
  std::vector<Ref<TaskConfig>> recentlyAddedTasks;    // by the dialogue that plays or played last
  std::vector<std::string> avaliableTasks;            // that he may buy
  std::vector<std::string> closedTasks;               // finished, and not shown as done yet
  std::string currentEpisode;
  Ref<EpisodeConfig> currentEpisodeConfig;
  Ref<EpisodeConfig> prevoiusEpisodeConfig;  // until the notebook has been opened in the new one
  std::string currentTask;                   // whose dialogue plays
  Ref<TaskConfig> currentTaskConfig;
  int storyProgress = 0;  // stars spent in this episode

 private:
  void Validate() const override;
  // All but the opening, which stays available for ever to who isn't taught: it says nothing of
  // where he is.
  std::vector<std::string> OfferedTasks() const;
  void OnStoryStart(const Ref<TaskConfig>& task);
  Ref<TaskConfig> GetAutoStartConfig() const;
  void ChangeCurrentEpisode(EpisodeConfig& episode);
  void SetEpisodeRewards(const Ref<EpisodeConfig>& episode, Action then = {});
  void CloseTask();
  void SaveClosedTasks() const;
  void OnTaskAdded(const messages::AvailableTasksResponse& answer);
  void PlayScheduledTask();
  void OnTaskFinishedResponse(const messages::TaskFinishedResponse& answer);
  void RememberEpisodeEnd() const;  // if the current task was its last one
  void HandlePlayerOutOfContent(bool isInit);
  void ConvertGame();  // of a version that the server didn't tell what was finished
  void OnTasksGraph(const messages::TasksGraphResponse& graph);
  std::vector<std::string> IdsOfNewTasks() const;

  std::string firstDay;         // the first episode
  Ref<GameEvent> keyUsedEvent;  // for each star of a task that is done
  bool isAutoTaskScheduled = false;
};
