#pragma once

#include <string>
#include <vector>

#include "framework/Manager.h"

class InitialData;

// The tasks that the player buys with stars, and the episode that they belong to. It keeps what the
// server says; episodes and their tasks are still to come.
class NotebookManager : public Manager {
  COMPONENT(NotebookManager, Manager)

 public:
  void Init() override {}

  // ---- At the start of the game
  void SetNotebook(InitialData& data);
  void OnInit() {}

  bool AreTasksAvailable() const { return !avaliableTasks.empty(); }
  bool IsTaskAvaliable(const std::string& id) const;
  bool IsAutoTaskAvaliable() { return false; }            // a task that starts by itself
  bool IsAutoDialogueAvaliable() const { return false; }  // one that the last start left over
  bool CheckIfNotebookIsEmpty() { return false; }         // a task that starts by itself is next

  // ---- For dialogues
  void AddTaskToShowOnMainHub(const std::string& id) { recentlyAddedTasks.push_back(id); }
  // The dialogue of the current task has ended, if it belongs to one. Calls back when the server
  // has answered, or when it needn't.
  void OnTaskFinished(Action answered);

  std::vector<std::string> recentlyAddedTasks;  // announced by the dialogue that played last
  std::vector<std::string> avaliableTasks;      // that he may buy
  std::vector<std::string> closedTasks;         // finished, and not shown as done yet
  std::string currentEpisode;
  std::string firstDay;  // the first episode
  std::string currentTask;
  int storyProgress = 0;  // stars spent in this episode
};
