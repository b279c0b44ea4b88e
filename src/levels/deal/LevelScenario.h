#pragma once

#include <string>
#include <vector>

class LevelScenarioController;

struct OutcomeCardsAmountWrapper {
  int cards = 0;
  int weight = 0;
};

struct OutcomeRewardWrapper {
  int weight = 0;
  int amount = 0;
  std::string rewardId;
};

// What the plan is drawn from. It lives as long as the controller: a level overwrites the weights
// that it brings, and an outcome beyond its list keeps the weight of an earlier level.
struct LevelAdhocData {
  float winRate = 0;                                              // percent
  std::vector<OutcomeCardsAmountWrapper> winOutcomeCardsConfig;   // talon cards left
  std::vector<OutcomeCardsAmountWrapper> loseOutcomeCardsConfig;  // board cards left
  std::vector<OutcomeRewardWrapper> rewards;
  std::vector<int> streakWeight;  // of each number of board moves in a row
};

enum class MinigameMoveType { Talon, Board };

// The plan of one level: at which steps the player is to have a move on the board, how the level is
// to end, and what its streaks pay. A step is one choice of faces: the start, each time board cards
// turn up, and each talon card.
class LevelScenario {
 public:
  explicit LevelScenario(LevelScenarioController& levelScenarioController)
      : levelScenarioController(levelScenarioController) {}

  void SetOutcomeData(
      int winRate, const std::vector<int>& talonWeights, const std::vector<int>& boardWeights);
  void SetRewardsData(const std::vector<int>& weights);

  // A new plan. The draws come in the order of these calls.
  void SetCardsData(
      int startingTalonCardsCount, int startingBoardCardsCount, int boardMechnicsModificator);
  std::vector<OutcomeRewardWrapper> GenerateRewards();  // what the level's streaks pay, in order
  void GenereteMatches();

  // Decides anew whether the player should win, with a win rate changed by this much for the rest
  // of the level. Without a change the numbers of cards left at the end are drawn anew, too.
  void SetOutcome(int deltaChance);

  int GetAdditionalCardsCount();  // that the planned streaks pay; the plan gets longer by them
  float CalculateAverageStreak() const;  // planned board moves in a row; 0 without any weights

  bool CheckIfMoveHasMatches() const;  // the plan for the current step
  void ModifyNextMatch(bool value);

  // A board move where the plan had a talon move: that one is still due.
  void CheckIfPlayedAccordingToScenario(MinigameMoveType moveType);
  int GetNextStreakLength() const;  // planned board moves in a row from here

  LevelAdhocData adhocData;
  std::vector<bool> currentMoves = {false};  // the plan: true where a board move is to be possible
  int currentMove = 0;
  int maxMoves = 0;
  int startingBoardCardsCount = 0;
  int startingTalonCardsCount = 0;

  bool shouldWin = false;
  int talonCardsWhenGameIsWon = 0;
  int boardCardsWhenGameIsLost = 0;
  int winrateDelta = 0;

  // Of all levels since the start.
  int wins = 0;
  int results = 0;

 private:
  int GetCardsNumberWhenGameIsFinished(bool win);

  LevelScenarioController& levelScenarioController;
};
