#pragma once

#include <string_view>
#include <vector>

enum class MinigameMistakeType {
  missedMatch,  // turned the talon although a board card matched
  wrongStack    // took a card from a shallower stack than necessary
};

// Switches between two ways of doing a thing; off is the older one.
struct AdhocABTestData {
  // These two act on the cards of the same board reveal, not on the next step.
  bool isNewStreakBreakingEnabled = false;
  bool isNewSameStackBreakingEnabled = false;

  // Free cards that can be taken in one run count as one card that is left on the board.
  bool isNewBoardCardsCountingEnabled = false;
};

// How the server tunes the deal of one level. As created it changes nothing. Rates and
// probabilities are whole percentages; a negative probability or length means "no change".
struct AdhocConfigWrapper {
  AdhocABTestData abTestData;

  int winRate = 0;
  std::vector<int> talonWeight;           // entry i: how likely a win leaves i talon cards
  std::vector<int> boardWeight;           // entry i: how likely a loss leaves i + 1 board cards
  std::vector<int> streakConfig;          // entry i: how likely i board moves follow each other
  std::vector<int> rewardsConfig = {-1};  // weights of the five streak rewards; -1 keeps theirs

  int minTalonLengthFor1BoardCardsToChangeMatchProbability = -1;
  int minTalonLengthFor2BoardCardsToChangeMatchProbability = -1;
  int probabilityChangeFor1BoardCardsWithLongTalon = -1;  // divided by the talon's length
  int probabilityChangeFor2BoardCardsWithLongTalon = -1;

  // When the player takes so many cards in a row from one stack.
  int probabilityFor3StackedCard = -1;
  int probabilityFor4StackedCard = -1;
  int probabilityFor5StackedCard = -1;
  int probabilityFor6StackedCard = -1;
  int probabilityFor7StackedCard = -1;

  int missedMatchMistakeWinRateDelta = 0;
  int wrongStackMistakeWinRateDelta = 0;

  // When one card is missing for a streak of this length.
  int probabilityForStreak5Match = -1;
  int probabilityForStreak6Match = -1;
  int probabilityForStreak7Match = -1;
  int probabilityAfterWrongStackMistake = -1;

  // When a booster removed this percentage of the board.
  int prc5OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc10OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc15OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc20OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc25OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc30OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc35OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc40OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc45OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc50OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc55OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc60OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc65OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc70OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc75OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc80OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc85OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc90OfBoardRemovedByBoosterWinrateDelta = 0;
  int prc95OfBoardRemovedByBoosterWinrateDelta = 0;

  // The new win rate when extra talon cards come with so many cards left on the board.
  int extraTalonFor1CardsLeftOnBoardWinrate = 0;
  int extraTalonFor2CardsLeftOnBoardWinrate = 0;
  int extraTalonFor3CardsLeftOnBoardWinrate = 0;
  int extraTalonFor4CardsLeftOnBoardWinrate = 0;
  int extraTalonFor5CardsLeftOnBoardWinrate = 0;
  int extraTalonFor6CardsLeftOnBoardWinrate = 0;
  int extraTalonFor7CardsLeftOnBoardWinrate = 0;
  int extraTalonFor8CardsLeftOnBoardWinrate = 0;

  int minTalonCards = 0;

  // How many board cards such a card in the talon makes up for.
  int cardWildTalonToBoardRatio = 0;
  int cardWindTalonToBoardRatio = 0;

  // The settings by what they are for; what has no setting answers "no change".
  int GetTalonCardToBoardRatio(std::string_view cardId) const;
  int GetExtraTalonWinrate(int cardsLeft) const;
  int GetBoosterUsageWinrateDelta(int prc) const;
  int GetPropabilityForStreakMatch(int maxStreak) const;
  int GetPropabilityForNextStackedCard(int stackCardsInARow) const;
  int GetMinTalonLengthForGivenBoardCardsToChangeMatchPropability(int boardCardsCount) const;
  int GetPropabilityChangeForGivenBoardCardsWithLongTalon(int boardCardsCount) const;
  int GetMistakePropabilityChange(MinigameMistakeType mistake) const;
  int GetMistakeWinrateDelta(MinigameMistakeType mistake) const;
};
