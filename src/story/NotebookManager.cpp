#include "story/NotebookManager.h"

#include <algorithm>

#include "engine/App.h"
#include "net/ResourcesManager.h"
#include "player/InitialData.h"
#include "protocol/Messages.h"
#include "story/EpisodeConfig.h"

DESCRIBE(NotebookManager, firstDay, SetNotebook, OnInit)

void NotebookManager::SetNotebook(InitialData& data) {
  avaliableTasks.assign(data->availabletasks().begin(), data->availabletasks().end());
  currentEpisode = data->currentepisode();
  Get<ResourcesManager>()->isInFirstEpisode = currentEpisode == firstDay;

  const std::string episode = "episodes/" + currentEpisode;
  Content& content = App::State<Content>();
  if (content.Has<EpisodeConfig>(episode)) {
    Manager::Get<ResourcesManager>()->requiredBundles =
        content.Get<EpisodeConfig>(episode).reguiredBundlesNames;
  }
}

bool NotebookManager::IsTaskAvaliable(const std::string& id) const {
  return std::ranges::find(avaliableTasks, id) != avaliableTasks.end();
}
