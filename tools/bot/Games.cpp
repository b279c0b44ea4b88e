/*
 * Sets up games for the bot's commands, shares tasks among threads, and lets the bot play one
 * level in such a game. InGame keeps a server and an app for the length of one call. OnAllCores
 * opens one such game in each thread, and all tasks of that thread use the same app, so what a
 * task leaves in the app's state is there for the next one. LetBotPlay therefore clears its
 * callback and its list of levels when it is done.
 */
#include "Games.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <future>
#include <stdexcept>
#include <thread>

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "levels/BotConfig.h"
#include "levels/MinigameBotController.h"
#include "levels/SolitaireBot.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "solo/HastyPlayer.h"
#include "solo/SoloServer.h"

namespace {

void InGame(const std::function<void(App&)>& play) {
  SoloServer server(CONTENT_FOLDER);  // its player has no past
  // Made after the server, so that it ends before the server does.
  App app(Files(server.PlayerFolder(), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)}));
  app.logger->SetFilter(LogLevel::Error);
  server.OpenGarden();
  play(app);
}

}  // namespace

std::vector<std::string> OrderOfLevels() {
  std::vector<std::string> order;
  InGame([&order](App&) {
    const LevelsModule& levels = *ModelManager::GetModule<LevelsModule>();
    // Places count from 1, and the first empty name marks the end.
    for (std::string name; !(name = levels.GetLevelNameAt(order.size() + 1)).empty();) {
      order.push_back(name);
    }
  });
  return order;
}

std::vector<std::string> AllLevels() {
  std::vector<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator(CONTENT_FOLDER "/levels")) {
    if (file.path().extension() == ".json") names.push_back(file.path().stem());
  }
  std::ranges::sort(names);
  return names;
}

std::vector<std::string> ChosenLevels(
    const std::vector<std::string>& named, const std::vector<std::string>& all) {
  for (const std::string& name : named) {
    if (std::ranges::find(all, name) != all.end()) continue;
    throw std::runtime_error(name +
                             " is not in content/levels, or make-levels hasn't found it in "
                             "order.txt yet");
  }
  return named.empty() ? all : named;
}

void OnAllCores(size_t tasks, const std::function<void(App& app, size_t task)>& play) {
  std::atomic<size_t> next = 0;
  const auto work = [&](App& app) {
    try {
      // Each number goes to one thread only, whichever asks first, so a slow task holds up nobody
      // else.
      for (size_t task; (task = next++) < tasks;) play(app, task);
    } catch (...) {
      next = tasks;  // the others end, too
      throw;
    }
  };
  std::vector<std::future<void>> players;
  // hardware_concurrency may return 0 when it can't tell.
  const size_t cores = std::max(1u, std::thread::hardware_concurrency());
  for (size_t i = 0; i < std::min(cores, tasks); ++i) {
    players.push_back(std::async(std::launch::async, [&work] { InGame(work); }));
  }
  // When get throws, the futures still wait for their threads as they are destroyed, and that is
  // before `work` and `next` go.
  for (std::future<void>& player : players) player.get();
}

std::vector<LevelInfo> LetBotPlay(App& app, const Grading& grading) {
  BotConfig& config = App::State<Content>().Get<BotConfig>(grading.botConfig);
  if (grading.set) grading.set(config);
  config.levels = {grading.level};

  std::vector<LevelInfo> played;
  MinigameBotController& controller = TheLevel().minigameBotController();
  controller.botConfig = config;
  // Seeds 3, 4 and 5 become "3_4_5".
  controller.selectedSeeds = fmt::format("{}", fmt::join(grading.seeds, "_"));
  controller.onLevelPlayed = [&played](const LevelInfo& level) { played.push_back(level); };
  const HastyPlayer player(app, grading.level);
  while (!controller.bot().IsFinished()) app.Step(1 / 60.0);
  // The callback refers to `played`, which ends with this call.
  controller.onLevelPlayed = {};
  config.levels.clear();
  return played;
}
