#include "player/PlayerDataManager.h"

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Preferences.h"
#include "game/MinigameManager.h"
#include "game/MinigameResultController.h"
#include "levels/DifficultyManager.h"
#include "mechanics/BoosterManager.h"
#include "model/BoosterModule.h"
#include "model/ModelManager.h"
#include "player/CurrencyManager.h"
#include "player/InitialData.h"
#include "protocol/Messages.h"

DESCRIBE(PlayerDataManager, startCoins, startBoosters, SetFirstSession)

namespace {

constexpr const char* coinsKey = "offline.coins";
constexpr const char* starsKey = "offline.stars";
constexpr const char* freeEntriesKey = "offline.freeEntries";
constexpr const char* progressKey = "offline.levelProgress";
constexpr const char* resultsKey = "offline.playerResults";  // "01": a loss, then a win
constexpr const char* difficultyKey = "offline.difficulty";
constexpr const char* difficultyEventsKey = "offline.difficultyEvents";

std::string BoosterKey(const std::string& id) { return "offline.booster." + id; }

}  // namespace

void PlayerDataManager::Init() {
  const Preferences& stored = App::Current().preferences();
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  currency.coinsAmount = stored.GetInt(coinsKey, startCoins);
  currency.starsAmount = stored.GetInt(starsKey);
  std::vector<bool> results;
  for (const char result : stored.GetString(resultsKey, "00000")) results.push_back(result == '1');
  MinigameManager& game = *Manager::Get<MinigameManager>();
  game.SetLevelProgress(stored.GetInt(progressKey), results);
  game.freeEntries = stored.GetInt(freeEntriesKey);
  Manager::Get<DifficultyManager>()->SetDifficulty(
      stored.GetInt(difficultyKey), stored.GetString(difficultyEventsKey));
  auto& boosters = Manager::Get<BoosterManager>()->playerBoosters;
  for (const char* id : {"ADDITIONAL_CARDS", "SCISSORS", "SHOVEL", "UNDO", "WILD_CARD"}) {
    boosters[id] = stored.GetInt(BoosterKey(id), startBoosters);
  }
}

void PlayerDataManager::SetFirstSession(InitialData& data) {
  isFirstSession = data->firstsession();
}

void PlayerDataManager::SaveLevelWonResult(int levelNum, int levelCoins) {
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  currency.AddCurrency(levelCoins);
  MinigameManager& game = *Manager::Get<MinigameManager>();
  if (levelNum == game.levelProgress + 1) {
    game.levelProgress = levelNum;
    currency.starsAmount += 1;
  }
  Save();
}

void PlayerDataManager::Save() {
  Preferences& stored = App::Current().preferences();
  const CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  stored.SetInt(coinsKey, currency.coinsAmount);
  stored.SetInt(starsKey, currency.starsAmount);
  MinigameManager& game = *Manager::Get<MinigameManager>();
  stored.SetInt(progressKey, game.levelProgress);
  stored.SetInt(freeEntriesKey, game.freeEntries);
  std::string results;
  for (const bool won : game.minigameResultController().playerResults) results += won ? '1' : '0';
  stored.SetString(resultsKey, results);
  const DifficultyManager& difficulty = *Manager::Get<DifficultyManager>();
  stored.SetInt(difficultyKey, difficulty.currentDifficulty);
  stored.SetString(difficultyEventsKey, difficulty.EventsAsText());
  for (const auto& [id, count] : Manager::Get<BoosterManager>()->playerBoosters) {
    stored.SetInt(BoosterKey(id), count);
  }
}

void PlayerDataManager::SaveCurrency(int) { Save(); }
void PlayerDataManager::AddBooster(const std::string&, int) { Save(); }
void PlayerDataManager::SaveMinigameResults(int, bool) { Save(); }
void PlayerDataManager::SetDifficultyLevel(int) { Save(); }
void PlayerDataManager::SaveDifficultyEvents() { Save(); }

void PlayerDataManager::SaveFreeEntries(int delta) {
  Manager::Get<MinigameManager>()->freeEntries += delta;
  Save();
}

void PlayerDataManager::PurchasBooster(const std::string& id, int usages) {
  const int progress = Manager::Get<MinigameManager>()->GetLevelProgress();
  const int price = ModelManager::GetModule<BoosterModule>()->GetPrice(id, progress, usages);
  Manager::Get<CurrencyManager>()->AddCurrency(-price);
}
