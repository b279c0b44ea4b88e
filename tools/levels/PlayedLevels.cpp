#include "PlayedLevels.h"

#include <algorithm>
#include <atomic>
#include <thread>

#include "engine/App.h"
#include "engine/Log.h"
#include "game/MinigameManager.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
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

void PlayLevels(const std::vector<std::string>& order,
    const std::function<void(App& app, size_t number, const std::string& level)>& play) {
  std::atomic<size_t> next = 0;
  std::vector<std::jthread> players;
  const unsigned most = std::max(1u, std::thread::hardware_concurrency() / 2);
  for (unsigned i = 0; i < most; ++i) {
    players.emplace_back([&] {
      InGame([&](App& app) {
        for (size_t number; (number = next++) < order.size();) {
          Manager::Get<MinigameManager>()->levelProgress = static_cast<int>(number);
          play(app, number, order[number]);
        }
      });
    });
  }
}
