#include "game/MinigameManager.h"

#include "levels/deal/DeterministicRNG.h"
#include "levels/deal/LevelScenarioController.h"

DESCRIBE(MinigameManager)

MinigameManager::MinigameManager() = default;
MinigameManager::~MinigameManager() = default;
void MinigameManager::Validate() const {}
void MinigameManager::Init() {}
int MinigameManager::GetLevelProgress() { return levelProgress; }
