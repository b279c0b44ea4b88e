#include "levels/DifficultyManager.h"

#include <algorithm>
#include <array>

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "game/MinigameManager.h"
#include "levels/MinigameBotController.h"
#include "levels/deal/PickByWeight.h"
#include "net/DifficultyModule.h"
#include "net/ModelManager.h"

DESCRIBE(DifficultyManager, difficultyTiersAmount)

namespace {

constexpr const char* wasDifficultySet = "was_difficulty_set";
constexpr const char* gamesPlayed = "games_played";
constexpr const char* lastSelectedSeed = "last_selected_seed";

// The model names them in its keys.
constexpr const char* eventNames[] = {
    "wins", "lossess", "nextloss", "purchase", "firstsession", "boosterused", "none"};
const char* NameOf(DifficultyChangeEvent event) { return eventNames[static_cast<int>(event)]; }

const DifficultyModule& DifficultyModel() { return *ModelManager::GetModule<DifficultyModule>(); }
Preferences& Saved() { return App::Current().preferences(); }

// From low to high, both included.
int Roll(int low, int high) { return low + App::State<Random>().Below(high - low + 1); }

template <class T>
T PickOne(const std::vector<T>& list) {
  return list[App::State<Random>().Below(static_cast<int>(list.size()))];
}

}  // namespace

// ---- What model and server say

void DifficultyManager::Init() {
  ModelManager::GetModule<DifficultyModule>()->OnModelModuleDownloaded =
      Do(&DifficultyManager::InitManager);
}

void DifficultyManager::InitManager() {
  const std::string method = DifficultyModel().GetCountingMethod();
  const int number = FindName(method, "priority, sum, highest");
  countingMethod = number < 0 ? DifficultyChangeCountingMethod::sum
                              : static_cast<DifficultyChangeCountingMethod>(number);
  difficultyDeviationScheme = SplitNumbers(DifficultyModel().GetDifficultyScheme());
  if (number < 0 || difficultyDeviationScheme.empty()) {
    Log("[SEED SYSTEM] The model lacks a counting method or a scheme: events are summed up, and "
        "the scheme changes nothing");
  }
  SetStartingDifficulty();
}

void DifficultyManager::SetStartingDifficulty() {
  if (Saved().GetInt(wasDifficultySet) == 1) return;
  currentDifficulty = std::max(1, DifficultyModel().GetStartingDifficulty());
  Saved().SetInt(wasDifficultySet, 1);
}

void DifficultyManager::SetDifficulty(int difficulty, const std::string& events) {
  currentDifficulty = std::max(1, difficulty);
  currentEvents.clear();
  if (events.empty()) return;

  std::vector<int> numbers;
  try {
    FromJson(events, "The difficulty's events", numbers);
  } catch (const std::exception& error) {
    LogError(error.what());
  }
  for (const int number : numbers) {
    const bool isKnown = number >= 0 && number < static_cast<int>(std::size(eventNames));
    if (isKnown) currentEvents.push_back(static_cast<DifficultyChangeEvent>(number));
  }
}

void DifficultyManager::SetDifficultySelectionType(int progress) {
  const std::string name = DifficultyModel().GetDifficultySelectionTypeBasedOnProgress(progress);
  const int number = FindName(name, EnumNames(DifficultySelectionType()));
  selectionType =
      number < 0 ? DifficultySelectionType::custom : static_cast<DifficultySelectionType>(number);
  if (number < 0) Log("[SEED SYSTEM] The model names no way to choose a difficulty: " + name);
}

// ---- The seed of a level

int DifficultyManager::GetLevelSeed(const std::string& levelName) {
  const int difficulty = GetDifficulty();
  Manager::Get<MinigameManager>()->minigameBotController().SetExpectedValue(difficulty);

  const std::vector<int> candidates = GetSeedCandidates(
      DifficultyModel().GetSeeds(difficulty, levelName), Saved().GetInt(lastSelectedSeed));
  if (candidates.empty()) return 0;

  const int seed = PickOne(candidates);
  Log("[SEED SYSTEM] Level: " + levelName + ", seed: " + std::to_string(seed) + " " + raport);
  Saved().SetInt(lastSelectedSeed, seed);
  return seed;
}

int DifficultyManager::GetRealDifficulty(const std::string& levelName) const {
  const bool isGraded =
      DifficultyModel().GetSeeds(1, levelName) != DifficultyModel().GetSeeds(2, levelName);
  return isGraded ? currentDifficulty : 1;
}

int DifficultyManager::GetDifficulty() {
  const int progress = Manager::Get<MinigameManager>()->GetLevelProgress();
  SetDifficultySelectionType(progress);
  switch (selectionType) {
    case DifficultySelectionType::weighted: return GetWeightedDifficulty();
    case DifficultySelectionType::custom:
      return GetCustomDifficulty(DifficultyModel().GetDifficultyCustomLevels(progress + 1));
    case DifficultySelectionType::eventBased: return GetEventBasedDifficulty();
  }
  return 1;
}

int DifficultyManager::GetWeightedDifficulty() {
  std::vector<int> weights;
  for (int level = 1; level <= 5; ++level) {
    weights.push_back(std::max(0, DifficultyModel().GetDifficultyLevelWeigth(level)));
  }
  const bool isAnyPossible = std::ranges::any_of(weights, [](int weight) { return weight > 0; });
  if (!isAnyPossible) Log("[SEED SYSTEM] No difficulty has a weight: 1 is taken");

  const auto draw = [](int low, int behind) { return Roll(low, behind - 1); };
  currentDifficulty = isAnyPossible ? PickByWeight(weights, draw) + 1 : 1;
  Log("[SEED SYSTEM] The difficulty by weight is " + std::to_string(currentDifficulty));
  return currentDifficulty;
}

int DifficultyManager::GetCustomDifficulty(const std::string& possibilities) {
  const std::vector<int> difficulties = SplitNumbers(possibilities);
  if (difficulties.empty()) return 1;

  currentDifficulty = PickOne(difficulties);
  Log("[SEED SYSTEM] Possible difficulties are: " + possibilities + ". Selected difficulty is " +
      std::to_string(currentDifficulty));
  return currentDifficulty;
}

int DifficultyManager::GetEventBasedDifficulty() {
  const int former = currentDifficulty;
  boosterCount = 0;

  const int eventsDifference = GetEventsDifference().amount;
  int difference = eventsDifference;
  const bool usesScheme = difference == 0 || DifficultyModel().GetUseFlowWithEvents() == 1;
  if (usesScheme && !difficultyDeviationScheme.empty()) {
    const size_t turn = Saved().GetInt(gamesPlayed) % difficultyDeviationScheme.size();
    difference += difficultyDeviationScheme[turn];
  }
  const int lowest = DifficultyModel().GetLowerDifficultyCap();
  difference =
      std::clamp(difference, lowest, std::max(lowest, DifficultyModel().GetHigherDifficultyCap()));

  const int roll = Roll(1, 100);
  const int threshold = DifficultyModel().GetDifficultyChangeChance(former);
  if (roll > threshold) {
    currentDifficulty = std::clamp(former + difference, 1, std::max(1, difficultyTiersAmount));
  }
  currentEvents.clear();

  raport = "Last difficulty level: " + std::to_string(former) +
           ", events difference: " + std::to_string(eventsDifference) +
           ", sum difference: " + std::to_string(difference) +
           ", change chance: " + std::to_string(roll) + " of more than " +
           std::to_string(threshold) + ", target difficulty: " + std::to_string(currentDifficulty);
  return currentDifficulty;
}

DifficultyDifference DifficultyManager::GetEventsDifference() const {
  std::vector<DifficultyChange> changes;
  for (const DifficultyChangeEvent event : currentEvents) {
    const char* name = NameOf(event);
    changes.push_back({event, DifficultyModel().GetDifficultyChangeAmount(name),
        DifficultyModel().GetDifficultyChangePriority(name)});
  }
  DifficultyDifference difference = GetDifficultyDiffrenceFromEvents(
      changes, countingMethod, DifficultyModel().GetMinMaxOverride());

  std::string names;
  for (const DifficultyChangeEvent event : difference.countedEvents) {
    names += std::string("  ") + NameOf(event) + ",";
  }
  if (!names.empty()) Log("[SEED SYSTEM] Events:" + names);
  return difference;
}

// ---- What happens to the player

void DifficultyManager::AddToGamesPlayed() {
  Saved().SetInt(gamesPlayed, Saved().GetInt(gamesPlayed) + 1);
}

void DifficultyManager::AddBoosterCount(int countToChangeDifficulty) {
  boosterCount += countToChangeDifficulty;
  if (boosterCount < 100) return;
  boosterCount = 0;
  AddEvent(DifficultyChangeEvent::boosterused, false);
}

void DifficultyManager::AddEvent(DifficultyChangeEvent event, bool checkCointaining) {
  const bool isOnce = checkCointaining || DifficultyModel().GetOnlyDistinctEvents() == 1;
  const bool isThere = std::ranges::find(currentEvents, event) != currentEvents.end();
  if (!isOnce || !isThere) currentEvents.push_back(event);
}

void DifficultyManager::TryAddWinLoseEvent(const std::vector<bool>& playerResults) {
  const auto events = GetWinLoseEvents(playerResults, Saved().GetInt(gamesPlayed),
      DifficultyModel().GetWinsInRowToChangeDifficulty(),
      DifficultyModel().GetLossessInRowToChangeDifficulty());
  for (const DifficultyChangeEvent event : events) AddEvent(event, false);
}
