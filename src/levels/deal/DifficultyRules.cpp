/*
 * Turns recent events into one change of the difficulty and narrows down the seeds that a level
 * may be started with. No state is kept between calls: the results, limits and settings all come
 * in as arguments. One function names the events that the latest results bring, another weighs
 * events with their amounts and priorities into one amount and reports which of them counted. The
 * seed functions work on text, and the candidates are the parsed numbers with the last seed taken
 * out.
 */
#include "levels/deal/DifficultyRules.h"

#include <algorithm>
#include <charconv>

DifficultyDifference GetDifficultyDiffrenceFromEvents(const std::vector<DifficultyChange>& changes,
    DifficultyChangeCountingMethod method, int minMaxOverride) {
  std::vector<DifficultyChange> counted = changes;
  if (minMaxOverride != 0) {
    // An amount of zero counts as raising: it stays with an override of 1 and goes with -1.
    std::erase_if(counted, [minMaxOverride](const DifficultyChange& change) {
      return (change.amount >= 0 ? 1 : -1) != minMaxOverride;
    });
  }
  // `highest` is left out here, so it reports no change when the override filters out everything.
  const bool countsAllAgain = counted.empty() && method != DifficultyChangeCountingMethod::highest;
  if (countsAllAgain) counted = changes;
  if (counted.empty()) return {};

  const auto isLower = [](const auto& a, const auto& b) { return a.amount < b.amount; };
  const auto lowest = std::min_element(counted.begin(), counted.end(), isLower);
  const auto highest = std::max_element(counted.begin(), counted.end(), isLower);
  switch (method) {
    case DifficultyChangeCountingMethod::priority: {
      // With equal priorities the event that comes first in the list wins.
      const auto first = std::min_element(counted.begin(), counted.end(),
          [](const auto& a, const auto& b) { return a.priority < b.priority; });
      return {first->amount, {first->event}};
    }
    case DifficultyChangeCountingMethod::sum: {
      DifficultyDifference sum;
      for (const DifficultyChange& change : counted) {
        sum.amount += change.amount;
        sum.countedEvents.push_back(change.event);
      }
      return sum;
    }
    case DifficultyChangeCountingMethod::highest:
      if (minMaxOverride > 0) return {highest->amount, {highest->event}};
      if (minMaxOverride < 0) return {lowest->amount, {lowest->event}};
      // Amounts of -2, 1 and 3 give 1: the strongest change each way counts, the 1 between them
      // doesn't.
      return {lowest->amount + highest->amount, {lowest->event, highest->event}};
  }
  return {};
}

std::vector<DifficultyChangeEvent> GetWinLoseEvents(
    const std::vector<bool>& playerResults, int gamesPlayed, int winsInRow, int lossessInRow) {
  const int results = static_cast<int>(playerResults.size());
  // The bounds are tested before the count, since `end() - count` must stay inside the results.
  const auto endsWith = [&](int count, bool result) {
    return count >= 0 && count <= results && count <= gamesPlayed &&
           std::count(playerResults.end() - count, playerResults.end(), result) == count;
  };

  std::vector<DifficultyChangeEvent> events;
  if (endsWith(winsInRow, true)) events.push_back(DifficultyChangeEvent::wins);
  if (endsWith(lossessInRow, false)) {
    // Index of the result just before the run. With two losses in a row, win-loss-loss finds a win
    // there and is a new run, while loss-loss-loss finds a loss and gives `nextloss`.
    const int before = results - lossessInRow - 1;
    const bool isNewRun = gamesPlayed <= lossessInRow || before < 0 || playerResults[before];
    events.push_back(isNewRun ? DifficultyChangeEvent::lossess : DifficultyChangeEvent::nextloss);
  }
  return events;
}

std::vector<int> SplitNumbers(std::string_view text) {
  std::vector<int> numbers;
  for (size_t start = 0; start <= text.size();) {
    const size_t end = std::min(text.find('_', start), text.size());
    int number = 0;
    const auto [rest, error] = std::from_chars(text.data() + start, text.data() + end, number);
    // A piece must be a number to its last character: "11_2x_33" gives 11 and 33. Empty pieces and
    // numbers too large for an int drop out, too.
    if (error == std::errc() && rest == text.data() + end) numbers.push_back(number);
    start = end + 1;
  }
  return numbers;
}

std::vector<int> GetSeedCandidates(std::string_view seeds, int lastSelectedSeed) {
  std::vector<int> candidates = SplitNumbers(seeds);
  // "11_22" after 11 leaves 22, but a lone "11" stays.
  if (candidates.size() > 1) std::erase(candidates, lastSelectedSeed);
  return candidates;
}
