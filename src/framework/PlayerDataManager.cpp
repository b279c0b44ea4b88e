/*
 * Carries the offline progress between the preferences and the managers that hold it during play.
 * Init fills coins, stars, level progress and boosters into their managers, and Save writes them
 * back from there. The managers' fields are thus the truth while the game runs, and a change must
 * reach them before Save is called. A missing manager makes the look-up throw.
 */
#include "framework/PlayerDataManager.h"

#include "economy/CurrencyManager.h"
#include "engine/App.h"
#include "engine/Preferences.h"
#include "game/MinigameManager.h"
#include "mechanics/BoosterManager.h"
#include "net/BoosterModule.h"
#include "net/ModelManager.h"

DESCRIBE(PlayerDataManager, startCoins, startBoosters)

namespace {

constexpr const char* coinsKey = "offline.coins";
constexpr const char* starsKey = "offline.stars";
constexpr const char* progressKey = "offline.levelProgress";

std::string BoosterKey(const std::string& id) { return "offline.booster." + id; }

}  // namespace

void PlayerDataManager::Init() {
  const Preferences& stored = App::Current().preferences();
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  // The start amounts apply only while nothing is stored under the key.
  currency.coinsAmount = stored.GetInt(coinsKey, startCoins);
  currency.starsAmount = stored.GetInt(starsKey);
  Manager::Get<MinigameManager>()->levelProgress = stored.GetInt(progressKey);
  auto& boosters = Manager::Get<BoosterManager>()->playerBoosters;
  // Only these ids are read back, so a new booster needs its id here.
  for (const char* id : {"ADDITIONAL_CARDS", "SCISSORS", "SHOVEL", "UNDO", "WILD_CARD"}) {
    boosters[id] = stored.GetInt(BoosterKey(id), startBoosters);
  }
}

void PlayerDataManager::SaveLevelWonResult(int levelNum, int levelCoins) {
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  currency.AddCurrency(levelCoins);
  MinigameManager& game = *Manager::Get<MinigameManager>();
  // Coins are paid for every win, but a star only for the next new level: with progress 7, winning
  // level 8 gives a star and progress 8, while winning level 5 gives coins alone.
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
  stored.SetInt(progressKey, Manager::Get<MinigameManager>()->levelProgress);
  for (const auto& [id, count] : Manager::Get<BoosterManager>()->playerBoosters) {
    stored.SetInt(BoosterKey(id), count);
  }
}

// The arguments here and in AddBooster are not used: the whole state is written as the managers
// hold it.
void PlayerDataManager::SaveCurrency(int) { Save(); }
void PlayerDataManager::AddBooster(const std::string&, int) { Save(); }

void PlayerDataManager::SaveFreeEntries(int delta) {
  Manager::Get<MinigameManager>()->freeEntries += delta;
  Save();
}

void PlayerDataManager::PurchasBooster(const std::string& id, int usages) {
  const int progress = Manager::Get<MinigameManager>()->GetLevelProgress();
  // The price depends on the player's level and the number of usages. This method only pays, by
  // adding the negative price; it does not raise the booster's count.
  const int price = ModelManager::GetModule<BoosterModule>()->GetPrice(id, progress, usages);
  Manager::Get<CurrencyManager>()->AddCurrency(-price);
}
