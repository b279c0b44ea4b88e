#pragma once

#include <set>
#include <string>
#include <utility>
#include <vector>

#include "protocol/MessageTypes.h"

// Before version 1.106 only the device knew which tasks the player had finished. This finds them
// anew for the server: all that lie before those that he may buy now.
class VersionUpdater {
 public:
  using Ids = std::vector<std::string>;

  // Which tasks open when one is finished.
  class StoryGraph {
   public:
    explicit StoryGraph(const std::string& startingTask) { AddTask(startingTask); }

    void AddTask(const std::string& id);                               // once
    void AddUnlocks(const std::string& id, const Ids& unlockedTasks);  // those that were added
    Ids GetUnlock(const std::string& id) const;

    // From the start along all ways up to the current tasks; the start always counts, also when it
    // is open itself. A task counts once for each way that leads to it.
    Ids FindFinished(const std::string& start, const Ids& currents) const;

   private:
    int NumberOf(const std::string& id) const;  // -1: none
    void Visit(int task, const Ids& stops, std::vector<int>& way, Ids& finished) const;

    Ids tasks;
    std::set<std::pair<int, int>> unlocks;
  };

  // The tasks of an episode are in the story's order; the last episode has none after it.
  static Ids UpdateTo106(const messages::TasksGraphResponse& msg, const Ids& currentEpisode,
      const Ids& nextEpisode, const Ids& currents);
};
