#include <algorithm>

#include "server/GameContent.h"
#include "server/Subject.h"
#include "server/subjects/Balances.h"

// The notebook's tasks and episodes. The game tells which tasks a dialogue has announced; the
// server also knows the story's order, so that one whose announcement got lost comes all the same.

namespace {

using Episode = records::StorySettings::Episode;

const Episode* EpisodeOf(const Turn& turn, const std::string& task) {
  for (const Episode& episode : turn.content.settings.story().episodes())
    if (std::ranges::find(episode.tasks(), task) != episode.tasks().end()) return &episode;
  return nullptr;
}

void MakeAvailable(Turn& turn, const std::string& task) {
  auto& tasks = *turn.player.mutable_progress()->mutable_availabletasks();
  if (std::ranges::find(tasks, task) == tasks.end()) tasks.Add()->assign(task);
}

// Also that of the next episode; "" after the very last one.
std::string TaskAfter(const Turn& turn, const std::string& task) {
  bool isNext = false;
  for (const Episode& episode : turn.content.settings.story().episodes()) {
    for (const std::string& other : episode.tasks()) {
      if (isNext) return other;
      isNext = other == task;
    }
  }
  return "";
}

messages::AvailableTasksResponse AddTask(Turn& turn, const messages::AddTaskRequest& request) {
  MakeAvailable(turn, request.taskid());
  // The message doesn't say it, and a notebook opened at another episode would be empty.
  if (const Episode* episode = EpisodeOf(turn, request.taskid()))
    turn.player.mutable_progress()->set_currentepisode(episode->id());

  messages::AvailableTasksResponse reply;
  *reply.mutable_taskid() = turn.player.progress().availabletasks();
  return reply;
}

// Asked for again, a finished task costs nothing more.
messages::TaskFinishedResponse FinishTask(
    Turn& turn, const messages::TaskFinishedRequest& request) {
  auto& progress = *turn.player.mutable_progress();
  auto& tasks = *progress.mutable_availabletasks();
  const auto finished = std::ranges::find(tasks, request.tasktoremove());
  if (finished != tasks.end()) {
    tasks.erase(finished);
    AddStars(turn.player, -turn.content.model.GetInt(request.tasktoremove()));
    // A free one belongs to the game's first lesson, which starts it when it is time.
    const std::string next = TaskAfter(turn, request.tasktoremove());
    if (turn.content.model.GetInt(next) > 0) MakeAvailable(turn, next);
  }
  for (const std::string& task : request.newtasks()) MakeAvailable(turn, task);
  if (!request.garden().empty()) progress.set_gardensdata(request.garden());
  if (!request.episode().empty()) progress.set_currentepisode(request.episode());

  messages::TaskFinishedResponse reply;
  *reply.mutable_tasks() = tasks;
  return reply;
}

// What finishing an episode brings. The game reports it when the player takes it.
messages::EpisodeRewardsResponse SendEpisodeRewards(
    const Turn& turn, const messages::EpisodeRewardsRequest& request) {
  messages::EpisodeRewardsResponse reply;
  for (const Episode& episode : turn.content.settings.story().episodes()) {
    if (episode.id() != request.episodeid()) continue;
    for (const records::Reward& reward : episode.rewards()) {
      auto& sent = *reply.add_rewards();
      sent.set_reward(reward.id());
      sent.set_amount(reward.amount());
    }
  }
  return reply;
}

messages::TasksGraphResponse SendTasksGraph(const Turn& turn, const messages::TasksGraphRequest&) {
  messages::TasksGraphResponse reply;
  for (const Episode& episode : turn.content.settings.story().episodes()) {
    for (const std::string& task : episode.tasks()) {
      reply.add_tasksid(task);
      const std::string next = TaskAfter(turn, task);
      auto& unlocks = *reply.add_tasksunlocks();
      if (!next.empty()) unlocks.add_tasks(next);
    }
  }
  return reply;
}

// ---- States under names, for developers who want to see a scene again.

void SaveState(Turn& turn, const messages::SaveStateNotification& state) {
  auto& all = *turn.player.mutable_savedstates();
  constexpr int mostStates = 20;
  const auto known = std::ranges::find(all, state.id(), &messages::SaveStateNotification::id);
  if (known != all.end()) {
    *known = state;
  } else if (all.size() < mostStates) {
    *all.Add() = state;
  }
}

// The game shows it at its next start.
messages::LoadStateResponse LoadState(Turn& turn, const messages::LoadStateRequest& request) {
  messages::LoadStateResponse reply;
  const auto& all = turn.player.savedstates();
  const auto state = std::ranges::find(all, request.id(), &messages::SaveStateNotification::id);
  if (state == all.end()) return reply;

  auto& progress = *turn.player.mutable_progress();
  progress.set_currentepisode(state->currentepisode());
  progress.set_currentgarden(state->currentgarden());
  progress.set_currentgardenbgindex(state->currentgardenbgindex());
  progress.set_gardensdata(state->gardensdata());
  *progress.mutable_availabletasks() = state->availabletasks();

  reply.set_success(true);
  reply.set_currentepisode(progress.currentepisode());
  reply.set_currentgarden(progress.currentgarden());
  reply.set_currentgardenbgindex(progress.currentgardenbgindex());
  reply.set_gardensdata(progress.gardensdata());
  *reply.mutable_availabletasks() = progress.availabletasks();
  return reply;
}

void KeepGardens(Turn& turn, const messages::GardenNotification& change) {
  turn.player.mutable_progress()->set_gardensdata(change.garden());
}

void KeepCurrentGarden(Turn& turn, const messages::CurrentGardenNotification& change) {
  turn.player.mutable_progress()->set_currentgarden(change.garden());
  turn.player.mutable_progress()->set_currentgardenbgindex(change.gardenbgindex());
}

}  // namespace

const Subject subjects::story = {
    .answers = {To(AddTask), To(FinishTask), To(SendEpisodeRewards), To(SendTasksGraph),
        To(KeepGardens), To(KeepCurrentGarden), To(SaveState), To(LoadState)}};
