/*
 * Tests a single game of the bot against configured limits. Some checks compare a number from
 * BotInfo with a range; the others search the sequence of moves as text, relying on its letters,
 * blanks and brackets. A bucket counts how many of a seed's games pass, while
 * TalonLoseManiputalionConfig is content with the first of its situations that holds.
 */
#include "levels/DifficultyRequirement.h"

#include <algorithm>
#include <numeric>

#include "engine/Log.h"
#include "levels/BotInfo.h"

DESCRIBE(DifficultyRequirement)
DESCRIBE(DifficultyRequirementBoardCards, minCards, maxCards)
DESCRIBE(DifficultyRequirementTalonCards, minCards, maxCards)
DESCRIBE(DifficultyRequirementWeedSpawns, minSpawns, maxSpawns)
DESCRIBE(DifficultyRequirementWinByScissors, minAmount, maxAmount)
DESCRIBE(DifficultyRequirementWinByShovel, minAmount, maxAmount)
DESCRIBE(DifficultyRequirementWinByBooster, minBoosters, maxBoosters)
DESCRIBE(DifficultyRequirementRewardCount, minRewards, maxRewards)
DESCRIBE(DifficultyRequirementRewardType, rewardIds, checkAll)
DESCRIBE(DifficultyRequirementTalonCountOnLastReward, cardsLeftWhenBoosterRecieved)
DESCRIBE(DifficultyRequirementTalonSequence, length)
DESCRIBE(DifficultyRequirementTalonStartSequence, length)
DESCRIBE(
    DifficultyRequirementStreaks, minAmount, maxAmount, minLength, maxLength, disqualifyinglength)
DESCRIBE(TalonLoseManiputalionConfig, loseSituations)

namespace {

bool IsBetween(int min, int number, float max) {
  return min <= number && static_cast<float>(number) <= max;
}

bool WinsByShovel(const BotInfo& info, int min, float max) {
  // One use of the shovel at each open card must account for exactly the cards left: stacks of 3
  // and 2 clear a board of 5 with two uses. A cleared board has no stacks and passes if min is 0.
  return std::accumulate(info.stacks.begin(), info.stacks.end(), 0) == info.cardsLeftOnBoard &&
         IsBetween(min, static_cast<int>(info.stacks.size()), max);
}

}  // namespace

bool DifficultyRequirementBoardCards::Check(const BotInfo& info) const {
  return IsBetween(minCards, info.cardsLeftOnBoard, maxCards);
}
bool DifficultyRequirementTalonCards::Check(const BotInfo& info) const {
  return IsBetween(minCards, info.talonCardsLeft, maxCards);
}
bool DifficultyRequirementWeedSpawns::Check(const BotInfo& info) const {
  return IsBetween(minSpawns, info.weedCardsTaken, maxSpawns);
}
bool DifficultyRequirementWinByScissors::Check(const BotInfo& info) const {
  return IsBetween(minAmount, info.minScissors, maxAmount);
}
bool DifficultyRequirementWinByShovel::Check(const BotInfo& info) const {
  return WinsByShovel(info, minAmount, maxAmount);
}
bool DifficultyRequirementWinByBooster::Check(const BotInfo& info) const {
  return IsBetween(minBoosters, info.minScissors, maxBoosters) ||
         WinsByShovel(info, minBoosters, maxBoosters);
}

bool DifficultyRequirementRewardCount::Check(const BotInfo& info) const {
  // Each reward opens one bracket, so the brackets give their number.
  const auto rewards = std::ranges::count(info.sequence, '(');
  return IsBetween(minRewards, static_cast<int>(rewards), maxRewards);
}

bool DifficultyRequirementRewardType::Check(const BotInfo& info) const {
  const auto came = [&info](const std::string& id) {
    return info.sequence.find(id) != std::string::npos;
  };
  // With no ids listed, checkAll lets each game pass, and without checkAll none does.
  return checkAll ? std::ranges::all_of(rewardIds, came) : std::ranges::any_of(rewardIds, came);
}

bool DifficultyRequirementTalonCountOnLastReward::Check(const BotInfo& info) const {
  std::string moves = info.sequence;
  std::erase(moves, ' ');
  // Without blanks a card's move is one character, so this many characters hold the closing
  // bracket and the moves allowed after it. For 2, the last three of BT(X)TT are )TT and pass; one
  // more T would push the bracket out. The min below keeps the start inside a shorter text.
  const size_t last = std::max(cardsLeftWhenBoosterRecieved + 1, 0);
  return moves.find(')', moves.size() - std::min(last, moves.size())) != std::string::npos;
}

bool DifficultyRequirementTalonSequence::Check(const BotInfo& info) const {
  std::string turns;
  for (int i = 0; i < length; ++i) turns += " T";
  // The game passes if the talon was never used so many times running; a board card or a reward in
  // between breaks the run.
  return info.sequence.find(turns) == std::string::npos;
}

bool DifficultyRequirementTalonStartSequence::Check(const BotInfo& info) const {
  // This covers length + 1 moves, one of which must be a board card: for a length of 3, " T T T B"
  // passes and " T T T T" doesn't. A shorter sequence is searched whole.
  const size_t firstMoves = std::max(2 * length + 2, 0);  // each takes two characters
  return info.sequence.substr(0, firstMoves).find('B') != std::string::npos;
}

bool DifficultyRequirementStreaks::Check(const BotInfo& info) const {
  int streak = 0, fitting = 0;
  // The added T closes the last row, which would otherwise go uncounted. For " B B T B" the rows
  // are 2 and 1, so with lengths from 2 to 3 one fits, provided that disqualifyinglength is above
  // 2.
  for (const char move : info.sequence + 'T') {
    if (move == 'B') ++streak;
    if (move != 'T') continue;
    if (streak >= disqualifyinglength) return false;
    if (minLength <= streak && streak <= maxLength) ++fitting;
    streak = 0;
  }
  return minAmount <= fitting && fitting <= maxAmount;
}

bool TalonLoseManiputalionConfig::CheckIfMetAnySituation(const BotInfo& info) const {
  for (const auto& situation : loseSituations) {
    if (!situation->Check(info)) continue;
    // Situations are tried in their order, so only the first that holds is logged.
    Log(std::string(situation->GetType().name));
    return true;
  }
  return false;
}
