/*
 * Keeps the part of an account that belongs to the garden: open tasks, the garden's data and the
 * wait for watering. The handlers work directly on the Account they are given, and GardenAnswers()
 * hands them out as one table. Finishing a task costs stars, while watering brings coins and
 * starts the next wait. What the game sends about the garden is stored as it comes, without a look
 * inside.
 */
#include <algorithm>

#include "rules/Tiers.h"
#include "server/Answers.h"
#include "server/GameContent.h"

namespace {

using records::Account;

void MakeAvailable(Account& player, const std::string& task) {
  auto& tasks = *player.mutable_progress()->mutable_availabletasks();
  if (std::ranges::find(tasks, task) == tasks.end()) tasks.Add()->assign(task);
}

messages::AvailableTasksResponse AddTask(
    Account& player, const messages::AddTaskRequest& request, const World&) {
  MakeAvailable(player, request.taskid());

  messages::AvailableTasksResponse reply;
  *reply.mutable_taskid() = player.progress().availabletasks();
  return reply;
}

messages::TaskFinishedResponse FinishTask(
    Account& player, const messages::TaskFinishedRequest& request, const World& world) {
  auto& progress = *player.mutable_progress();
  auto& tasks = *progress.mutable_availabletasks();
  const auto finished = std::ranges::find(tasks, request.tasktoremove());
  // Stars are taken only while the task is still listed, so naming it a second time costs nothing.
  // New tasks, garden and episode are stored either way.
  if (finished != tasks.end()) {
    tasks.erase(finished);
    const int price = world.content.model.GetInt(request.tasktoremove());
    player.mutable_player()->set_stars(AddTo(player.player().stars(), -price));
  }
  // This follows the removal, so a task named both as finished and as new stays available.
  for (const std::string& task : request.newtasks()) MakeAvailable(player, task);
  progress.set_gardensdata(request.garden());
  progress.set_currentepisode(request.episode());

  messages::TaskFinishedResponse reply;
  *reply.mutable_tasks() = tasks;
  return reply;
}

void KeepGardens(Account& player, const messages::GardenNotification& change, const World&) {
  player.mutable_progress()->set_gardensdata(change.garden());
}

void KeepCurrentGarden(
    Account& player, const messages::CurrentGardenNotification& change, const World&) {
  player.mutable_progress()->set_currentgarden(change.garden());
  player.mutable_progress()->set_currentgardenbgindex(change.gardenbgindex());
}

int SecondsToWatering(const Account& player, const World& world) {
  // Cut to whole seconds and never negative: with 0.9 seconds left this gives 0, which
  // UseWatering() takes as ready.
  return static_cast<int>(std::max(player.wateringreadyat() - world.now, 0.0));
}

messages::WateringWaitTimeResponse SendWateringTime(
    Account& player, const messages::WateringWaitTimeRequest&, const World& world) {
  constexpr int noFreeWheelYet = 10;  // 0 would open one

  messages::WateringWaitTimeResponse reply;
  reply.set_time(SecondsToWatering(player, world));
  reply.set_lvltonextwheel(noFreeWheelYet);
  return reply;
}

messages::WateringUseResponse UseWatering(
    Account& player, const messages::WateringUseRequest&, const World& world) {
  messages::WateringUseResponse reply;
  reply.set_success(SecondsToWatering(player, world) == 0);
  if (reply.success()) {
    const int coins = rules::GetAmountAtTier(
        world.content.model, rules::wateringReward, player.progress().levelprogress());
    player.mutable_player()->set_currency(AddTo(player.player().currency(), coins));
    player.set_wateringreadyat(world.now + world.content.settings.wateringwaitseconds());
  }
  reply.set_currency(player.player().currency());
  // Worked out anew: after a success it is the wait just begun, after a refusal the rest of the
  // old one.
  reply.set_time(SecondsToWatering(player, world));
  return reply;
}

}  // namespace

std::span<const Answer> GardenAnswers() {
  // Static, because the span doesn't own the array and GameServer keeps pointers to its entries.
  static const Answer answers[] = {To(AddTask), To(FinishTask), To(KeepGardens),
      To(KeepCurrentGarden), To(SendWateringTime), To(UseWatering)};
  return answers;
}
