#include "levels/MinigameBotController.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Log.h"
#include "levels/deal/DifficultyRules.h"
#include "net/ConnectionInfoManager.h"
#include "net/ProductionSettings.h"

DESCRIBE(MinigameBotController, botEnabled, seed, selectedSeeds)

void MinigameBotController::Initialize(MinigameManager&) {
  const ConnectionInfoManager* connection = Manager::Get<ConnectionInfoManager>();
  if (connection && !connection->IsGameCustom()) {
    botEnabled = ProductionSettings::Get().botEnabled;
  }
  App::Current().instant = botEnabled;

  if (!selectedSeeds.empty() && !botEnabled) {
    LogError("!!!!THERE ARE SEEDS PROVIDED. REMEMBER TO REMOVE THEM BEFORE BUILDING!!!!");
  }
}

void MinigameBotController::InitSelectedSeeds() {
  currentSeedIndex = 0;
  seedsList = SplitNumbers(selectedSeeds);
  std::erase_if(seedsList, [](int number) { return number >= 0 && number <= 2; });  // no seeds
  if (!seedsList.empty() && !botEnabled) seed = seedsList[0];
}

void MinigameBotController::SetNextSeedFromList() {
  currentSeedIndex = (currentSeedIndex + 1) % static_cast<int>(seedsList.size());
  seed = seedsList[currentSeedIndex];
}
