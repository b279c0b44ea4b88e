#include "Games.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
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
    for (std::string name; !(name = levels.GetLevelNameAt(order.size() + 1)).empty();) {
      order.push_back(name);
    }
  });
  return order;
}

void OnAllCores(size_t tasks, const std::function<void(App& app, size_t task)>& play) {
  std::atomic<size_t> next = 0;
  std::vector<std::jthread> players;
  const size_t cores = std::max(1u, std::thread::hardware_concurrency());
  for (size_t i = 0; i < std::min(cores, tasks); ++i) {
    players.emplace_back([&] {
      InGame([&](App& app) {
        for (size_t task; (task = next++) < tasks;) play(app, task);
      });
    });
  }
}

std::vector<LevelInfo> LetBotPlay(App& app, const Grading& grading) {
  BotConfig& config = App::State<Content>().Get<BotConfig>(grading.botConfig);
  if (grading.set) grading.set(config);
  config.levels = {grading.level};

  std::vector<LevelInfo> played;
  MinigameBotController& controller = TheLevel().minigameBotController();
  controller.botConfig = config;
  controller.selectedSeeds = fmt::format("{}", fmt::join(grading.seeds, "_"));
  controller.onLevelPlayed = [&played](const LevelInfo& level) { played.push_back(level); };
  const HastyPlayer player(app, grading.level);
  while (!controller.bot().IsFinished()) app.Step(1 / 60.0);
  controller.onLevelPlayed = {};
  config.levels.clear();
  return played;
}
