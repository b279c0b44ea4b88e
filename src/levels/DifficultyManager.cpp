/*
 * Chooses the difficulty of the next level and draws a seed that the model lists for it.
 * GetLevelSeed starts the choice, which goes by weights, by a given list or by events. Events
 * gather in currentEvents between the levels; the choice by events uses them up and moves
 * playersDifficulty, while the other two set only currentDifficulty. The counting method and the
 * scheme arrive with the model; until then events are summed up and the scheme adds nothing.
 */
#include "levels/DifficultyManager.h"

#include <fmt/core.h>

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "game/MinigameManager.h"
#include "levels/DifficultyBucket.h"
#include "levels/MinigameBotController.h"
#include "levels/deal/PickByWeight.h"
#include "model/DifficultyModule.h"
#include "model/ModelManager.h"
#include "player/InitialData.h"
#include "player/LeagueStanding.h"
#include "player/PlayerDataManager.h"
#include "protocol/Messages.h"

DESCRIBE(
    DifficultyManager, difficultyTiersAmount, difficultyConfig, OnInitialProgress, OnInitialData)

namespace {

// Renaming one of these keys loses what is stored under it; without this one, players would be
// given the starting difficulty once more.
constexpr const char* wasDifficultySet = "was_difficulty_set";
constexpr const char* gamesPlayed = "games_played";
constexpr const char* lastSelectedSeed = "last_selected_seed";

// The model names them in its keys.
constexpr const char* eventNames[] = {
    "wins", "lossess", "nextloss", "purchase", "firstsession", "boosterused", "none"};
// The event's number is the index, so the names must stand in the enum's order.
const char* NameOf(DifficultyChangeEvent event) { return eventNames[static_cast<int>(event)]; }

const DifficultyModule& DifficultyModel() { return *ModelManager::GetModule<DifficultyModule>(); }
Preferences& Saved() { return App::Current().preferences(); }

// From low to high, both included.
int Roll(int low, int high) { return low + App::State<Random>().Below(high - low + 1); }

template <class T>
T PickOne(const std::vector<T>& list) {
  // The list must not be empty; both callers return before this if it is.
  return list[App::State<Random>().Below(static_cast<int>(list.size()))];
}

}  // namespace

// ---- What model and server say

void DifficultyManager::Validate() const {
  if (!difficultyConfig) throw std::runtime_error("Difficulty config is not assigned");
}

void DifficultyManager::Init() {
  // Nothing is read from the model yet, as its values are there only after the download.
  ModelManager::GetModule<DifficultyModule>()->OnModelModuleDownloaded =
      Do(&DifficultyManager::InitManager);
}

void DifficultyManager::InitManager() {
  const std::string method = DifficultyModel().GetCountingMethod();
  const int number = FindName(method, "priority, sum, highest");
  // The place in the list of names is cast straight to the enum, so the names above must keep the
  // enum's order.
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
  // The saved flag lets this pass once. Without it each arrival of the model would throw the
  // player back to the starting difficulty.
  if (Saved().GetInt(wasDifficultySet) == 1) return;
  Saved().SetInt(wasDifficultySet, 1);
  ChangeDifficulty(DifficultyModel().GetStartingDifficulty());
}

void DifficultyManager::ChangeDifficulty(int difficulty) {
  // The data manager is told the difference, not the new value: a change from 3 to 5 sends 2. An
  // unchanged difficulty sends nothing, but still brings currentDifficulty back to the player's
  // own after a league or a weighted choice.
  const int former = std::exchange(playersDifficulty, std::max(1, difficulty));
  currentDifficulty = playersDifficulty;
  if (playersDifficulty == former) return;
  Manager::Get<PlayerDataManager>()->SetDifficultyLevel(playersDifficulty - former);
}

void DifficultyManager::OnInitialProgress(InitialData& data) {
  SetDifficultySelectionType(data->levelprogress());
}

void DifficultyManager::OnInitialData(InitialData& data) {
  SetDifficulty(data->currentdifficulty(), data->difficultyevents());
}

void DifficultyManager::SetDifficulty(int difficulty, const std::string& events) {
  // Set directly and not through ChangeDifficulty, so that what the server has sent isn't reported
  // back to it as a change.
  currentDifficulty = playersDifficulty = std::max(1, difficulty);
  currentEvents.clear();
  if (events.empty()) return;

  std::vector<int> numbers;
  try {
    FromJson(events, "The difficulty's events", numbers);
  } catch (const std::exception& error) {
    // Unreadable events are logged and don't stop the start; the difficulty set above stands.
    LogError(error.what());
  }
  for (const int number : numbers) {
    // Unknown numbers are dropped, since NameOf would read past its array with them.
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

// Writes the numbers that SetDifficulty reads back, so renumbering the enum would change the
// meaning of events already stored.
std::string DifficultyManager::EventsAsText() const {
  std::vector<int> numbers;
  for (const DifficultyChangeEvent event : currentEvents) {
    numbers.push_back(static_cast<int>(event));
  }
  return ToJson(numbers);
}

// ---- The seed of a level

int DifficultyManager::GetLevelSeed(const std::string& levelName) {
  // This must come first, as the seeds are listed by difficulty. It isn't a mere query: a choice
  // by events spends them, so a second call for the same level rolls again.
  const int difficulty = GetDifficulty();
  TheLevel().minigameBotController().SetExpectedValue(difficulty);

  const std::vector<int> candidates = GetSeedCandidates(
      DifficultyModel().GetSeeds(difficulty, levelName), Saved().GetInt(lastSelectedSeed));
  if (candidates.empty()) return 0;

  const int seed = PickOne(candidates);
  Log("[SEED SYSTEM] Level: " + levelName + ", seed: " + std::to_string(seed) + " " + raport);
  // Handed to GetSeedCandidates at the next call; a level without candidates leaves the former
  // seed in place.
  Saved().SetInt(lastSelectedSeed, seed);
  return seed;
}

int DifficultyManager::GetRealDifficulty(const std::string& levelName) const {
  // A level counts as graded when its seeds for difficulties 1 and 2 differ. With equal lists, two
  // empty ones included, the answer is 1 whatever was chosen.
  const bool isGraded =
      DifficultyModel().GetSeeds(1, levelName) != DifficultyModel().GetSeeds(2, levelName);
  return isGraded ? currentDifficulty : 1;
}

int DifficultyManager::GetDifficulty() {
  const LeagueStanding& league = App::State<LeagueStanding>();
  // A league's own levels take precedence over the way that the model has chosen.
  if (league.hasOwnLevels) return GetCustomDifficulty(league.difficulties);
  switch (selectionType) {
    case DifficultySelectionType::weighted: return GetWeightedDifficulty();
    case DifficultySelectionType::custom:
      return GetCustomDifficulty(
          DifficultyModel().GetDifficultyCustomLevels(TheLevel().GetLevelProgress() + 1));
    case DifficultySelectionType::eventBased: return GetEventBasedDifficulty();
  }
  return 1;
}

int DifficultyManager::GetWeightedDifficulty() {
  std::vector<int> weights;
  for (int level = 1; level <= 5; ++level) {
    // A negative weight counts as 0, so that it can't take away from the others.
    weights.push_back(std::max(0, DifficultyModel().GetDifficultyLevelWeigth(level)));
    Log(fmt::format(
        "[SEED SYSTEM] For difficulty level {} the weight is equal {}", level, weights.back()));
  }
  currentDifficulty = 1;
  if (std::ranges::max(weights) == 0) {
    Log("[SEED SYSTEM] No difficulty has a weight: 1 is taken");
    return currentDifficulty;
  }

  int roll = 0;
  // Roll includes its upper end and draw's second bound is excluded, hence the - 1. The number is
  // also kept for the log.
  const auto draw = [&roll](int low, int behind) { return roll = Roll(low, behind - 1); };
  // The picked index starts at 0 and difficulties at 1, so index 2 means difficulty 3.
  currentDifficulty = PickByWeight(weights, draw) + 1;
  Log(fmt::format(
      "[SEED SYSTEM] Selected weight is {}. The difficulty is {}", roll, currentDifficulty));
  return currentDifficulty;
}

int DifficultyManager::GetCustomDifficulty(const std::string& possibilities) {
  const std::vector<int> difficulties = SplitNumbers(possibilities);
  if (difficulties.empty()) return 1;

  // A number that is listed twice is twice as likely: of 1, 1 and 2 the draw gives 1 in two cases
  // of three.
  currentDifficulty = PickOne(difficulties);
  Log("[SEED SYSTEM] Possible difficulties are: " + possibilities + ". Selected difficulty is " +
      std::to_string(currentDifficulty));
  return currentDifficulty;
}

int DifficultyManager::GetEventBasedDifficulty() {
  const int former = playersDifficulty;
  // Booster points short of a full event lapse with each choice.
  boosterCount = 0;

  const int eventsDifference = GetEventsDifference().amount;
  // The scheme steps in when the events cancel out or there are none; the model's flag adds it to
  // the events' difference as well.
  const bool usesFlow = eventsDifference == 0 || DifficultyModel().GetUseFlowWithEvents() == 1;
  const int flowDifference = usesFlow ? GetFlowDifference() : 0;
  const int sum = eventsDifference + flowDifference;
  const int lowest = DifficultyModel().GetLowerDifficultyCap();
  // Lifted to the lower cap if need be, because std::clamp is undefined for crossed bounds.
  const int highest = std::max(lowest, DifficultyModel().GetHigherDifficultyCap());
  const int clamped = std::clamp(sum, lowest, highest);

  const int roll = Roll(1, 100);
  const int threshold = DifficultyModel().GetDifficultyChangeChance(former);
  // The threshold is the chance that nothing changes: at 30 the rolls from 31 to 100 apply the
  // difference, and at 100 none does.
  const bool isApplied = roll > threshold;
  // The events are spent even if the roll changes nothing. They go before SaveDifficultyEvents is
  // called, so that the save doesn't find them any more.
  currentEvents.clear();
  // The tiers limit the result here, and ChangeDifficulty keeps it from falling below 1. With five
  // tiers, 4 and a difference of 2 end at 5, while 1 and a difference of -2 stay at 1.
  ChangeDifficulty(
      isApplied ? std::min(former + clamped, std::max(1, difficultyTiersAmount)) : former);
  Manager::Get<PlayerDataManager>()->SaveDifficultyEvents();

  raport =
      fmt::format("Last difficulty level: {}, events difference: {}", former, eventsDifference);
  raport += usesFlow ? fmt::format(", flow difference: {}", flowDifference) : ", flow not used";
  raport += fmt::format(", sum difference: {}, change chance: {}", sum, roll);
  if (isApplied) {
    raport +=
        fmt::format(", chance is bigger than : {0}, so change will be applied {0}", threshold);
    raport += fmt::format(", clamped to: {}, target difficulty: {}", clamped, currentDifficulty);
  } else {
    raport += fmt::format(
        ", chance is smaller/equal than : {}, so difficulty will not be changed", threshold);
  }
  return currentDifficulty;
}

int DifficultyManager::GetFlowDifference() const {
  if (difficultyDeviationScheme.empty()) return 0;
  // The games played run through the scheme in a circle: after 7 games a scheme of 0, 1, -1 gives
  // entry 7 % 3 = 1, which is 1. The check above keeps the remainder from being taken by zero.
  return difficultyDeviationScheme[Saved().GetInt(gamesPlayed) % difficultyDeviationScheme.size()];
}

DifficultyDifference DifficultyManager::GetEventsDifference() const {
  std::vector<DifficultyChange> changes;
  // An event that happened twice is entered twice, each time with the amount and priority that the
  // model has for its name.
  for (const DifficultyChangeEvent event : currentEvents) {
    const char* name = NameOf(event);
    changes.push_back({event, DifficultyModel().GetDifficultyChangeAmount(name),
        DifficultyModel().GetDifficultyChangePriority(name)});
  }
  DifficultyDifference difference = GetDifficultyDiffrenceFromEvents(
      changes, countingMethod, DifficultyModel().GetMinMaxOverride());

  const bool isSum = countingMethod == DifficultyChangeCountingMethod::sum;
  std::string names;
  for (const DifficultyChangeEvent event : difference.countedEvents) {
    names += isSum ? fmt::format("  {},", NameOf(event))
                   : (names.empty() ? " " : ", ") + std::string(NameOf(event));
  }
  if (!names.empty()) Log("[SEED SYSTEM] Events:" + names);
  return difference;
}

// ---- What happens to the player

void DifficultyManager::AddToGamesPlayed() {
  // This count also moves the flow scheme on by one entry.
  Saved().SetInt(gamesPlayed, Saved().GetInt(gamesPlayed) + 1);
}

void DifficultyManager::AddBoosterCount(int countToChangeDifficulty) {
  boosterCount += countToChangeDifficulty;
  if (boosterCount < 100) return;
  // What exceeds 100 is dropped: 70 and then 50 make one event, and counting starts again at 0.
  boosterCount = 0;
  AddEvent(DifficultyChangeEvent::boosterused, false);
}

void DifficultyManager::AddEvent(DifficultyChangeEvent event, bool checkCointaining) {
  // Either the caller or the model can rule out duplicates; otherwise the same event may gather
  // several times. The save below happens even if nothing was added.
  const bool isOnce = checkCointaining || DifficultyModel().GetOnlyDistinctEvents() == 1;
  const bool isThere = std::ranges::find(currentEvents, event) != currentEvents.end();
  if (!isOnce || !isThere) currentEvents.push_back(event);
  Manager::Get<PlayerDataManager>()->SaveDifficultyEvents();
}

void DifficultyManager::TryAddWinLoseEvent(const std::vector<bool>& playerResults) {
  const auto events = GetWinLoseEvents(playerResults, Saved().GetInt(gamesPlayed),
      DifficultyModel().GetWinsInRowToChangeDifficulty(),
      DifficultyModel().GetLossessInRowToChangeDifficulty());
  // Passing false leaves it to the model whether repeated events count.
  for (const DifficultyChangeEvent event : events) AddEvent(event, false);
}
