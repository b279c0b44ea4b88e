#include "PlayedLevels.h"

#include <algorithm>
#include <atomic>
#include <thread>

#include "TemporaryFolder.h"
#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Scenes.h"
#include "game/MinigameManager.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"

namespace {

void InGame(const std::function<void(App&)>& play) {
  const TemporaryFolder data;  // a player without a past
  App app(Files(data.path, {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)}));
  app.logger->SetFilter(LogLevel::Error);
  App::State<Scenes>().Load("Initial");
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
