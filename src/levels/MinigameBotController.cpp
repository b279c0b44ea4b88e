/*
 * Decides who acts during a level: with botEnabled on, calls go to a SolitaireBot, and with it off
 * a TalonManipulation may step in at a draw. Seeds travel from the text in selectedSeeds through
 * seedsList into seed, the one that is in force. The calls depend on their order: Initialize
 * supplies the manager, InitBot builds the bot on it, and RunBot needs that bot for its fresh
 * TalonManipulation.
 */
#include "levels/MinigameBotController.h"

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "game/MinigameManager.h"
#include "game/Talon.h"
#include "levels/AdhocMinigameController.h"
#include "levels/BotConfig.h"
#include "levels/LevelGenerator.h"
#include "levels/LevelSetup.h"
#include "levels/SolitaireBot.h"
#include "levels/TalonManipulation.h"
#include "levels/deal/DifficultyRules.h"
#include "model/DifficultyModule.h"
#include "model/ModelManager.h"
#include "net/ConnectionInfoManager.h"
#include "net/ProductionSettings.h"

DESCRIBE(MinigameBotController, botEnabled, debugBot, debugWaitTime, botConfig, seed, selectedSeeds,
    maniputationConfig)

MinigameBotController::MinigameBotController() = default;
MinigameBotController::~MinigameBotController() = default;

void MinigameBotController::Validate() const {
  if (!botConfig) throw std::runtime_error("Bot config is not assigned");
  if (!maniputationConfig) throw std::runtime_error("manipulation config is not assigned");
}

void MinigameBotController::ReadBuild() {
  const ConnectionInfoManager* connection = Manager::Get<ConnectionInfoManager>();
  // Without a connection manager, as in a custom build, botEnabled keeps the value it already had.
  if (connection && !connection->IsGameCustom()) {
    botEnabled = ProductionSettings::Get().botEnabled;
  }
}

void MinigameBotController::Initialize(MinigameManager& manager) {
  minigameManager = manager;
  // Copied once, so a change of botEnabled after this call does not reach the app.
  App::Current().instant = botEnabled;

  if (!selectedSeeds.empty() && !botEnabled) {
    LogError("!!!!THERE ARE SEEDS PROVIDED. REMEMBER TO REMOVE THEM BEFORE BUILDING!!!!");
  }
}

void MinigameBotController::InitSelectedSeeds() {
  currentSeedIndex = 0;
  // Remembered before the list is overwritten: a list that has just become empty sets seed back to
  // 0, while one that was empty before leaves seed alone. The numbers 7, 2 and 9 leave 7 and 9,
  // and seed becomes 7. With the bot on, seed is not touched, because a seed other than 0 would
  // hold the bot to that one.
  const bool hadSeeds = !seedsList.empty();
  seedsList = SplitNumbers(selectedSeeds);
  std::erase_if(seedsList, [](int number) { return number >= 0 && number <= 2; });  // no seeds
  if (botEnabled || (seedsList.empty() && !hadSeeds)) return;
  seed = seedsList.empty() ? 0 : seedsList[0];
}

void MinigameBotController::SetNextSeedFromList() {
  if (seedsList.empty()) return;
  // Steps before it reads, since InitSelectedSeeds has already put the first entry into seed.
  // After the last of three, (2 + 1) % 3 leads back to the first.
  currentSeedIndex = (currentSeedIndex + 1) % static_cast<int>(seedsList.size());
  seed = seedsList[currentSeedIndex];
}

// ---- The level's life

void MinigameBotController::InitBot() {
  _bot = std::make_unique<SolitaireBot>(*this, *minigameManager);
  if (!botEnabled) return;
  botConfig->FilterLevels();
  if (botConfig->filteredLevels.empty()) return;
  // Fills the bot's seeds and resets its counters, so it must come before a seed is generated.
  _bot->BeginLevel();
  // The seed was wanted before the bot was there.
  minigameManager->adhocMinigameController().GenerateSeed(minigameManager->levelName);
}

void MinigameBotController::CheckIfTalonCheaterIsEnabled(const std::string& levelName) {
  cheaterEnabled = levelName.find("noCheater") == std::string::npos;
}

void MinigameBotController::SetCardsToStartChecking(const LevelGenerator& levelGenerator) {
  // The size is made signed before 2 is taken off, or a tiny talon would wrap round to a huge
  // number. A setting of 30 with 20 talon cards gives 18; one talon card gives -1, which no talon
  // size can reach, so nothing is steered.
  const auto talon = levelGenerator.levelSetup->GetElementOfType<TalonCardElement>().size();
  cardsToStartChecking =
      std::min(ModelManager::GetModule<DifficultyModule>()->GetCardsLeftToStartManipulation(),
          static_cast<int>(talon) - 2);
}

void MinigameBotController::RunBot() {
  manipulation = std::make_unique<TalonManipulation>(bot(), *minigameManager, *maniputationConfig);
  if (botEnabled) bot().RunBot();
}

void MinigameBotController::HandleTalonManipulation() {
  const Talon& talon = *minigameManager->talon();
  const bool isLeftAlone = !manipulation || botEnabled || !cheaterEnabled || talon.isManiputaled ||
                           minigameManager->adhocMinigameController().useDynamicSystem ||
                           static_cast<int>(talon.talonCards.size()) > cardsToStartChecking;
  if (!isLeftAlone) manipulation->HandleDraw(expectedResult);
}

void MinigameBotController::SetExpectedValue(int difficulty) {
  constexpr int middle = 3;
  // 1 and 2 expect a win, 4 and 5 a loss, and 3 tosses a coin.
  expectedResult =
      difficulty == middle ? App::State<Random>().Below(100) >= 50 : difficulty < middle;
}

// ---- The bot

SolitaireBot& MinigameBotController::bot() {
  if (!_bot) throw std::logic_error("The bot comes with the first level");
  return *_bot;
}

std::string MinigameBotController::GetBotLevelName(int index) {
  // Index 0 filters the levels afresh; other indexes read the list as last filtered, so a walk
  // should start at 0.
  if (index == 0) botConfig->FilterLevels();
  const auto& levels = botConfig->filteredLevels;
  return index < static_cast<int>(levels.size()) ? levels[index] : "";
}

bool MinigameBotController::IsValidateEnabled() const {
  return botEnabled && botConfig->process == BotProcess::Validate;
}

bool MinigameBotController::ShouldGenerateNewSeed() {
  // More than a question: the bot moves on to its next seed when the answer is yes.
  return _bot && !botConfig->filteredLevels.empty() && _bot->ShouldGenerateNewSeed();
}

int MinigameBotController::GetAdditionalTalonCardsCount() const {
  constexpr int enoughForAnyLevel = 200;
  if (!botEnabled || !_bot) return 0;
  return _bot->GetAdditionalTalonCardsCount() + (IsValidateEnabled() ? enoughForAnyLevel : 0);
}

void MinigameBotController::AppendRewardToBot(const std::string& reward) {
  if (botEnabled && _bot) _bot->AppendRewardToBot(reward);
}

void MinigameBotController::PlayOn() { bot().PlayOn(); }
void MinigameBotController::LoadNextLevel() { bot().LoadNextLevel(); }

void MinigameBotController::OnNextLevelLoaded() {
  // BeginLevel sets the level's name, progress and seeds, which the restart after it relies on.
  bot().BeginLevel();
  minigameManager->adhocMinigameController().EnableDynamicSystem();  // by the settings of its place
  minigameManager->RestartGameBot();
  minigameManager->StartGame();
}

void MinigameBotController::OnLevelPlayed(const LevelInfo& level) {
  // A listener replaces the saving altogether, whatever the process is.
  if (onLevelPlayed) return onLevelPlayed(level);
  if (botConfig->process == BotProcess::PlayLevel) level.Save(App::Current().files.data);
}
