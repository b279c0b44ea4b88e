/*
 * Rebuilds the list of finished tasks by walking a graph of which task opens which. UpdateTo106
 * adds the tasks first and the unlocks after them, since an unlock with an unknown task at either
 * end is dropped; FindFinished then walks from the first task of the episode and stops short of
 * the current ones.
 */
#include "story/VersionUpdater.h"

#include <algorithm>

#include "protocol/Messages.h"

void VersionUpdater::StoryGraph::AddTask(const std::string& id) {
  if (NumberOf(id) < 0) tasks.push_back(id);
}

void VersionUpdater::StoryGraph::AddUnlocks(const std::string& id, const Ids& unlockedTasks) {
  const int task = NumberOf(id);
  for (const std::string& unlocked : unlockedTasks) {
    const int other = NumberOf(unlocked);
    if (task >= 0 && other >= 0) unlocks.emplace(task, other);
  }
}

VersionUpdater::Ids VersionUpdater::StoryGraph::GetUnlock(const std::string& id) const {
  Ids unlocked;
  for (const auto& [task, other] : unlocks) {
    if (tasks[task] == id) unlocked.push_back(tasks[other]);
  }
  return unlocked;
}

VersionUpdater::Ids VersionUpdater::StoryGraph::FindFinished(
    const std::string& start, const Ids& currents) const {
  if (std::ranges::count(currents, start)) return {start};
  Ids finished;
  std::vector<int> way;
  if (const int task = NumberOf(start); task >= 0) Visit(task, currents, way, finished);
  return finished;
}

// The way holds only the path from the start to here, which cuts circles but lets a task come up
// again on another path: with A to B and C, both of them to D, and D to the current E, the result
// is A, B, D, C, D.
void VersionUpdater::StoryGraph::Visit(
    int task, const Ids& stops, std::vector<int>& way, Ids& finished) const {
  finished.push_back(tasks[task]);
  way.push_back(task);
  for (const std::string& unlocked : GetUnlock(tasks[task])) {
    const int next = NumberOf(unlocked);
    const bool leadsInCircle = std::ranges::count(way, next);
    if (!leadsInCircle && !std::ranges::count(stops, unlocked)) Visit(next, stops, way, finished);
  }
  way.pop_back();
}

int VersionUpdater::StoryGraph::NumberOf(const std::string& id) const {
  const auto found = std::ranges::find(tasks, id);
  return found == tasks.end() ? -1 : static_cast<int>(found - tasks.begin());
}

VersionUpdater::Ids VersionUpdater::UpdateTo106(const messages::TasksGraphResponse& msg,
    const Ids& currentEpisode, const Ids& nextEpisode, const Ids& currents) {
  if (currentEpisode.empty()) return {};
  StoryGraph graph(currentEpisode.front());
  for (const std::string& task : currentEpisode) {
    if (std::ranges::count(msg.tasksid(), task)) graph.AddTask(task);
  }
  for (const std::string& task : nextEpisode) graph.AddTask(task);

  // The two lists belong together by position; with 5 ids and 4 unlock lists only the first 4
  // pairs are read.
  const int count = std::min(msg.tasksid_size(), msg.tasksunlocks_size());
  for (int i = 0; i < count; ++i) {
    if (!std::ranges::count(currentEpisode, msg.tasksid(i))) continue;
    const auto& unlocked = msg.tasksunlocks(i).tasks();
    graph.AddUnlocks(msg.tasksid(i), {unlocked.begin(), unlocked.end()});
  }
  return graph.FindFinished(currentEpisode.front(), currents);
}
