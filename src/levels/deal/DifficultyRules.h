#pragma once

#include <string_view>
#include <vector>

// What happened to the player since the difficulty was last chosen. Stored by number, and named in
// the keys of the settings, so both stay.
enum class DifficultyChangeEvent {
  wins,
  lossess,   // the last games were losses
  nextloss,  // and yet another one
  purchase,
  firstsession,
  boosterused,
  none
};

// How several events make one change of the difficulty.
enum class DifficultyChangeCountingMethod { priority, sum, highest };

// An event with what the settings say about it.
struct DifficultyChange {
  DifficultyChangeEvent event = DifficultyChangeEvent::none;
  int amount = 0;
  int priority = 0;  // the lowest number comes first
};

struct DifficultyDifference {
  int amount = 0;
  std::vector<DifficultyChangeEvent> countedEvents;
};

// With an override of 1 only events that raise the difficulty count, with -1 only those that lower
// it, and with 0 all. Where no event is left, `priority` and `sum` count all again.
DifficultyDifference GetDifficultyDiffrenceFromEvents(const std::vector<DifficultyChange>& changes,
    DifficultyChangeCountingMethod method, int minMaxOverride);

// The events that the latest result brings. Results are true for a win, the latest one last. Runs
// that are longer than the known results bring none, and neither do negative ones.
std::vector<DifficultyChangeEvent> GetWinLoseEvents(
    const std::vector<bool>& playerResults, int gamesPlayed, int winsInRow, int lossessInRow);

// The numbers of a text like "11_22_33"; what is no number is left out.
std::vector<int> SplitNumbers(std::string_view text);

// The seeds of such a text without the one that was played last, unless it is the only one.
std::vector<int> GetSeedCandidates(std::string_view seeds, int lastSelectedSeed);
