/*
 * Checks tasks and episodes for what they can't do without, and answers questions about an
 * episode's task list. The order of that list matters: its last task ends the episode, and
 * automatic tasks are sought behind the one just done. Prices and translated texts are looked up
 * under the task's id.
 */
#include "story/EpisodeConfig.h"

#include <algorithm>
#include <stdexcept>

#include "model/ModelManager.h"
#include "model/TasksModule.h"
#include "model/TranslationsManager.h"

DESCRIBE(TaskConfig, id, title, description, dialogueName, autoStart, taskSprite)
OPTIONAL(TaskConfig, taskSprite)
DESCRIBE(EpisodeConfig, previousEpisode, episodeId, episodeKey, tasks, afterEpisodeEndDialog,
    TaskToAddWhenOutOfContent, reguiredBundlesNames)
OPTIONAL(EpisodeConfig, previousEpisode, TaskToAddWhenOutOfContent)

void TaskConfig::Validate() const {
  if (id.empty()) throw std::runtime_error("A task needs an id");
  if (dialogueName.empty()) throw std::runtime_error("A task needs a dialogue to play");
}

// Needs the model's TasksModule to be there already.
int TaskConfig::Price() const { return ModelManager::GetModule<TasksModule>()->GetTaskPrice(id); }
// A task "bench" asks for the text "bench.title" and falls back on its own title.
std::string TaskConfig::Title() const { return Translate(id + ".title", title); }
std::string TaskConfig::Description() const { return Translate(id + ".description", description); }

void EpisodeConfig::Validate() const {
  if (episodeId.empty()) throw std::runtime_error("An episode needs an id");
  if (tasks.empty()) throw std::runtime_error("An episode needs tasks");
}

// Gives an iterator into the list passed in, so compare it with the end of that same list.
static auto Find(const std::vector<Ref<TaskConfig>>& tasks, const std::string& id) {
  return std::ranges::find(tasks, id, [](const Ref<TaskConfig>& task) { return task->id; });
}

bool EpisodeConfig::CheckIfHasTask(const std::string& taskId) const {
  return Find(tasks, taskId) != tasks.end();
}

bool EpisodeConfig::IsLastTask(const std::string& taskId) const {
  // Relies on Validate, which rejects an episode without tasks: back() needs at least one.
  return tasks.back()->id == taskId;
}

Ref<TaskConfig> EpisodeConfig::FindTask(const std::string& id) const {
  if (const auto own = Find(tasks, id); own != tasks.end()) return *own;
  // Looks one episode back and no further. A task of this episode wins over one with the same id
  // there.
  if (!previousEpisode) return nullptr;
  const auto before = Find(previousEpisode->tasks, id);
  return before == previousEpisode->tasks.end() ? nullptr : *before;
}

Ref<TaskConfig> EpisodeConfig::GetAutoStartTask(const std::string& lastTask) const {
  const auto last = Find(tasks, lastTask);
  if (last == tasks.end()) return nullptr;
  // Passes over tasks that aren't automatic: with A, B and an automatic C, both A and B lead to C.
  // Behind the last task the range is empty, which gives null.
  const auto next = std::find_if(
      last + 1, tasks.end(), [](const Ref<TaskConfig>& task) { return task->autoStart; });
  return next == tasks.end() ? nullptr : *next;
}
