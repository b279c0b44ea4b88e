/*
 * Tells the server how the story goes on: tasks, episodes, gardens and tutorials. What needs an
 * answer goes through Ask with a reply, and the rest are notifications without one. No state is
 * kept here, so the caller has to apply the answers itself.
 */
#include "net/NetworkManager.h"
#include "protocol/Messages.h"

bool NetworkManager::AddNewAvaliableTask(
    const std::string& taskId, Reply<messages::AvailableTasksResponse> then) {
  messages::AddTaskRequest request;
  request.set_taskid(taskId);
  return Ask(request, std::move(then));
}

// Adding and removing a task are answered with the same type of message, so one handler can take
// both.
bool NetworkManager::RemoveNewAvaliableTask(
    const std::string& taskId, int stars, Reply<messages::AvailableTasksResponse> then) {
  messages::RemoveTaskRequest request;
  request.set_taskid(taskId);
  request.set_stars(stars);
  return Ask(request, std::move(then));
}

// The garden, the new tasks, the closed one and the episode travel in a single request, so the
// server gets them together rather than in separate steps.
bool NetworkManager::OnTaskFinished(const std::string& gardensData,
    const std::vector<std::string>& newTasks, const std::string& closedTask,
    const std::string& episode, Reply<messages::TaskFinishedResponse> then) {
  messages::TaskFinishedRequest request;
  request.set_garden(gardensData);
  // An empty list is fine here and leaves the field empty.
  request.mutable_newtasks()->Assign(newTasks.begin(), newTasks.end());
  request.set_tasktoremove(closedTask);
  request.set_episode(episode);
  return Ask(request, std::move(then));
}

bool NetworkManager::SetCurrentEpisode(
    const std::string& currentEpisode, Reply<messages::CurrentEpisodeResponse> then) {
  messages::CurrentEpisodeRequest request;
  request.set_episodeid(currentEpisode);
  return Ask(request, std::move(then));
}

bool NetworkManager::GetEpisodeFinishRewards(
    const std::string& episodeId, Reply<messages::EpisodeRewardsResponse> then) {
  messages::EpisodeRewardsRequest request;
  request.set_episodeid(episodeId);
  return Ask(request, std::move(then));
}

bool NetworkManager::TasksGraphRequest(Reply<messages::TasksGraphResponse> then) {
  // The method has the same name as the message, so the messages:: in front is needed to reach the
  // type.
  return Ask(messages::TasksGraphRequest(), std::move(then));
}

// The text is passed on unread, so its format is a matter between the caller and the server.
bool NetworkManager::SaveGardensData(const std::string& gardensData) {
  messages::GardenNotification notification;
  notification.set_garden(gardensData);
  return SendNotification(notification);
}

bool NetworkManager::SetCurrentGarden(const std::string& id, int backgroundIndex) {
  messages::CurrentGardenNotification notification;
  // The index isn't checked against the garden's backgrounds.
  notification.set_garden(id);
  notification.set_gardenbgindex(backgroundIndex);
  return SendNotification(notification);
}

bool NetworkManager::SendTutorialFinished(const std::string& name) {
  messages::TutorialDone notification;
  notification.set_name(name);
  return SendNotification(notification);
}
