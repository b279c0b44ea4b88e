#include "story/NotebookManager.h"

#include <algorithm>

#include "engine/App.h"
#include "net/NetworkManager.h"
#include "net/ResourcesManager.h"
#include "player/InitialData.h"
#include "protocol/Messages.h"
#include "story/EpisodeConfig.h"
#include "story/GardenManager.h"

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

// ---- The end of a dialogue

void NotebookManager::OnTaskFinished(Action answered) {
  NetworkManager& server = *Get<NetworkManager>();
  const std::string gardens = Get<GardenManager>()->GetGardensJson();
  if (currentTask.empty()) {
    server.SaveGardensData(gardens);
    for (const std::string& task : recentlyAddedTasks) {
      avaliableTasks.push_back(task);
      server.AddNewAvaliableTask(task, {});
    }
    return answered();
  }
  std::erase(avaliableTasks, currentTask);
  std::ranges::copy(recentlyAddedTasks, std::back_inserter(avaliableTasks));
  const auto take = [this, answered](const messages::TaskFinishedResponse& answer) {
    avaliableTasks.assign(answer.tasks().begin(), answer.tasks().end());
    answered();
  };
  const bool isAsked =
      server.OnTaskFinished(gardens, recentlyAddedTasks, currentTask, currentEpisode, Do(take));
  if (!isAsked) answered();
}
