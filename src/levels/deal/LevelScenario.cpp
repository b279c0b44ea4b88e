/*
 * Draws up the plan of a level and keeps it in step with the game. The weights in `adhocData` are
 * turned by seeded draws into rewards, a list of board and talon moves, and a decision whether the
 * player should win. `currentMove` is the place in that list that the queries and changes refer
 * to; the controller moves it on after each step. SetCardsData has to come before GenereteMatches,
 * which needs `maxMoves`, and GetAdditionalCardsCount after it, since it reads the finished plan.
 */
#include "levels/deal/LevelScenario.h"

#include <algorithm>

#include "levels/deal/LevelScenarioController.h"
#include "levels/deal/PickByWeight.h"

namespace {

constexpr int rewardsOfALevel = 10;

// Planned steps beyond one for each card.
constexpr int movesBuffer = 10;

// Keeps the entries beyond the new list.
void SetWeights(std::vector<OutcomeCardsAmountWrapper>& outcomes, const std::vector<int>& weights,
    int cardsOfFirst) {
  // Only weights are replaced; entries that exist keep their number of cards. With an empty list
  // and a first number of 1, weights 5 and 3 become one card with weight 5 and two cards with
  // weight 3.
  for (size_t i = 0; i < weights.size(); ++i) {
    if (i == outcomes.size()) outcomes.push_back({.cards = cardsOfFirst + static_cast<int>(i)});
    outcomes[i].weight = weights[i];
  }
}

// Sends the draws of PickByWeight through the controller, so that they use the level's seed and
// are counted there. The function returned holds a reference and must not outlive the controller.
auto DrawWith(LevelScenarioController& controller) {
  return [&controller](int min, int max) { return controller.SeededRandomRange(min, max); };
}

bool PutsCardsIntoTalon(const OutcomeRewardWrapper& reward) {
  return reward.rewardId == "EXTRA_CARD_1" || reward.rewardId == "EXTRA_CARD_2" ||
         reward.rewardId == "WILD_CARD" || reward.rewardId == "WIND_CARD";
}

}  // namespace

void LevelScenario::SetOutcomeData(
    int winRate, const std::vector<int>& talonWeights, const std::vector<int>& boardWeights) {
  adhocData.winRate = static_cast<float>(winRate);
  // A won level may end with no talon card left, so that list starts at 0; a lost one has at least
  // one board card left, so the other starts at 1.
  SetWeights(adhocData.winOutcomeCardsConfig, talonWeights, 0);
  SetWeights(adhocData.loseOutcomeCardsConfig, boardWeights, 1);
}

void LevelScenario::SetRewardsData(const std::vector<int>& weights) {
  constexpr size_t rewardTypes = 5;
  // Too few weights, or -1 as the first, leave the rewards with the weights they came with.
  if (weights.size() < rewardTypes || weights[0] == -1) return;

  // Weights belong to rewards by position, so the order of the reward list matters. Rewards beyond
  // the fifth are not touched.
  for (size_t i = 0; i < std::min(rewardTypes, adhocData.rewards.size()); ++i) {
    adhocData.rewards[i].weight = weights[i];
  }
}

void LevelScenario::SetCardsData(
    int startingTalonCardsCount, int startingBoardCardsCount, int boardMechnicsModificator) {
  this->startingTalonCardsCount = startingTalonCardsCount;
  this->startingBoardCardsCount = startingBoardCardsCount + boardMechnicsModificator;
  // This reads the parameter, not the member of the same name, so the modificator isn't added
  // twice. With 20 talon cards, 30 board cards and -4, the board starts at 26 but the plan still
  // allows 50 moves; with +4 it is 34 and 54.
  maxMoves =
      startingTalonCardsCount + startingBoardCardsCount + std::max(0, boardMechnicsModificator);
  winrateDelta = 0;
  currentMove = 0;
}

std::vector<OutcomeRewardWrapper> LevelScenario::GenerateRewards() {
  std::vector<OutcomeRewardWrapper> rewards;
  for (int i = 0; i < rewardsOfALevel; ++i) {
    // Each draw is made from the full list, so a reward can come up several times. A draw that
    // picks nothing is skipped, and the result is shorter then.
    const int picked = PickByWeight(
        adhocData.rewards, DrawWith(levelScenarioController), &OutcomeRewardWrapper::weight);
    if (picked >= 0) rewards.push_back(adhocData.rewards[picked]);
  }
  return rewards;
}

void LevelScenario::GenereteMatches() {
  const size_t plannedMoves = maxMoves + movesBuffer;
  // An even chance decides whether the level starts with a board move. The assignment also drops
  // the plan of the previous level.
  currentMoves = {levelScenarioController.SeededRandomRange(0, 2) == 1};
  while (currentMoves.size() < plannedMoves) {
    // The index picked is the length of the run: 2 appends two board moves and a talon move, 0
    // just a talon move. That closing talon move keeps runs apart and makes sure that the loop
    // ends.
    const int picked = PickByWeight(adhocData.streakWeight, DrawWith(levelScenarioController));
    currentMoves.insert(currentMoves.end(), picked >= 0 ? picked : 1, true);
    currentMoves.push_back(false);
  }
}

void LevelScenario::SetOutcome(int deltaChance) {
  // Changes add up over the level: -5 and then -10 lower the win rate by 15.
  winrateDelta += deltaChance;
  levelScenarioController.DebugMessage(
      "Current winrate = {0}, delta is {1}", adhocData.winRate, winrateDelta);
  if (deltaChance == 0) {
    talonCardsWhenGameIsWon = GetCardsNumberWhenGameIsFinished(true);
    boardCardsWhenGameIsLost = GetCardsNumberWhenGameIsFinished(false);
  }

  // The roll is 1 to 100, so a rate of 45 wins on rolls up to 45, 100 or more wins for certain and
  // 0 never does.
  const int roll = levelScenarioController.SeededRandomRange(1, 101);
  shouldWin = adhocData.winRate + static_cast<float>(winrateDelta) >= static_cast<float>(roll);
  if (shouldWin) ++wins;
  // Counts decisions: a level whose outcome is decided again adds another result.
  ++results;
  levelScenarioController.DebugMessage(
      "Setting outcome. Player should {0}. There will be {1} card when player wins and {2} when "
      "player loses",
      shouldWin ? "win" : "lose", talonCardsWhenGameIsWon, boardCardsWhenGameIsLost);
}

int LevelScenario::GetCardsNumberWhenGameIsFinished(bool win) {
  const auto& outcomes = win ? adhocData.winOutcomeCardsConfig : adhocData.loseOutcomeCardsConfig;
  const int picked =
      PickByWeight(outcomes, DrawWith(levelScenarioController), &OutcomeCardsAmountWrapper::weight);
  return picked >= 0 ? outcomes[picked].cards : 1;
}

// Call it once for each plan, as every call adds the cards to `maxMoves` again.
int LevelScenario::GetAdditionalCardsCount() {
  // The first streak takes four board moves in a row, each next one more.
  size_t completed = 0;
  int required = 4;
  int inARow = 0;
  for (int move = 0; move < maxMoves; ++move) {
    // A talon move breaks the run, and a completed streak starts it anew. Nine board moves in a
    // row complete two streaks, of four and of five.
    inARow = currentMoves[move] ? inARow + 1 : 0;
    if (inARow < required) continue;
    ++completed;
    ++required;
    inARow = 0;
  }

  // Each streak pays the next reward of the list; there is none for streaks beyond it.
  int cards = 0;
  for (size_t i = 0; i < std::min(completed, adhocData.rewards.size()); ++i) {
    if (PutsCardsIntoTalon(adhocData.rewards[i])) cards += adhocData.rewards[i].amount;
  }
  // The extra cards are extra moves. The plan itself isn't extended here; it was generated with
  // some steps to spare.
  maxMoves += cards;

  levelScenarioController.DebugMessage(
      "Player will complete {0} streaks", static_cast<int>(completed));
  levelScenarioController.DebugMessage("Player will recieve {0} cards in rewards", cards);
  levelScenarioController.DebugMessage("mylog {0} {1}", maxMoves, cards);
  return cards;
}

float LevelScenario::CalculateAverageStreak() const {
  float moves = 0;
  int weights = 0;
  // The index is the length of a run: weights 1, 2 and 1 for lengths 0, 1 and 2 average (0 + 2 +
  // 2) / 4 = 1.
  for (size_t i = 0; i < adhocData.streakWeight.size(); ++i) {
    moves += static_cast<float>(adhocData.streakWeight[i] * static_cast<int>(i));
    weights += adhocData.streakWeight[i];
  }
  return weights == 0 ? 0 : moves / static_cast<float>(weights);
}

bool LevelScenario::CheckIfMoveHasMatches() const {
  return currentMove < static_cast<int>(currentMoves.size()) && currentMoves[currentMove];
}

void LevelScenario::ModifyNextMatch(bool value) {
  const int last = static_cast<int>(currentMoves.size()) - 1;
  if (currentMove > last) {
    levelScenarioController.DebugMessage("Requested move is higher that scenario moves list");
  }
  const int move = std::min(currentMove, last);
  // The braces turn the proxy that `std::vector<bool>` returns into a plain bool for the message.
  levelScenarioController.DebugMessage(
      "Modifing match from {0} to {1}", bool{currentMoves[move]}, value);
  currentMoves[move] = value;
}

void LevelScenario::CheckIfPlayedAccordingToScenario(MinigameMoveType moveType) {
  // Beyond the plan's end all moves are talon moves anyway.
  if (currentMove == 0 || currentMove > static_cast<int>(currentMoves.size())) return;

  const bool wasBoardMovePlanned = currentMoves[currentMove - 1];
  levelScenarioController.DebugMessage("last move was a {0} and was supposed to be {1}",
      moveType == MinigameMoveType::Board ? "Board" : "Talon",
      wasBoardMovePlanned ? "board" : "talon");
  if (moveType == MinigameMoveType::Board && !wasBoardMovePlanned) {
    // Inserting moves the rest of the plan back by one, so the planned board moves aren't lost. If
    // talon, board was planned and the first step was played on the board, the plan becomes talon,
    // talon, board.
    currentMoves.insert(currentMoves.begin() + currentMove, false);
  }
}

int LevelScenario::GetNextStreakLength() const {
  const int last = static_cast<int>(currentMoves.size()) - 1;
  int index = std::min(currentMove, last);
  int streak = 0;
  // The second condition ends the loop at the last step, also when `index` is held at `maxMoves -
  // 1`. From the start of board, board, talon it counts 2.
  while (currentMoves[index] && currentMove + streak < last) {
    index = std::min(currentMove + streak + 1, maxMoves - 1);
    ++streak;
  }
  return streak;
}
