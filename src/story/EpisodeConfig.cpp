#include "story/EpisodeConfig.h"

#include <stdexcept>

DESCRIBE(TaskConfig, id, title, description, dialogueName, autoStart, taskSprite)
DESCRIBE(EpisodeConfig, previousEpisode, episodeId, episodeKey, tasks, afterEpisodeEndDialog,
    TaskToAddWhenOutOfContent, reguiredBundlesNames)

void TaskConfig::Validate() const {
  if (id.empty()) throw std::runtime_error("A task needs an id");
  if (dialogueName.empty()) throw std::runtime_error("A task needs a dialogue to play");
}

void EpisodeConfig::Validate() const {
  if (episodeId.empty()) throw std::runtime_error("An episode needs an id");
  if (tasks.empty()) throw std::runtime_error("An episode needs tasks");
}
