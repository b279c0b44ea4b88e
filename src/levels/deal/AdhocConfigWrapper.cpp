/*
 * Finds the setting that belongs to a card id, a count, a percentage or a kind of mistake. Keys
 * must fit exactly; nothing is rounded or moved to the nearest setting. Without a setting, rates,
 * deltas and ratios answer 0, while probabilities and lengths answer -1, because 0 would be a real
 * value there. The methods only read the fields, so they can be called in any order.
 */
#include "levels/deal/AdhocConfigWrapper.h"

// The same card can be asked for by its kind or by its reward name. Any other id gives 0, so it
// makes up for no board cards.
int AdhocConfigWrapper::GetTalonCardToBoardRatio(std::string_view cardId) const {
  // Kinds are called "card.…", rewards in capitals.
  if (cardId == "card.wild" || cardId == "WILD_CARD") return cardWildTalonToBoardRatio;
  if (cardId == "card.wind" || cardId == "WIND_CARD") return cardWindTalonToBoardRatio;
  return 0;
}

// Covers 1 to 8 cards. Nine cards give 0, just like a setting that was left at its default, so a
// caller can't tell the two apart.
int AdhocConfigWrapper::GetExtraTalonWinrate(int cardsLeft) const {
  switch (cardsLeft) {
    case 1: return extraTalonFor1CardsLeftOnBoardWinrate;
    case 2: return extraTalonFor2CardsLeftOnBoardWinrate;
    case 3: return extraTalonFor3CardsLeftOnBoardWinrate;
    case 4: return extraTalonFor4CardsLeftOnBoardWinrate;
    case 5: return extraTalonFor5CardsLeftOnBoardWinrate;
    case 6: return extraTalonFor6CardsLeftOnBoardWinrate;
    case 7: return extraTalonFor7CardsLeftOnBoardWinrate;
    case 8: return extraTalonFor8CardsLeftOnBoardWinrate;
  }
  return 0;
}

// Knows only the steps of five from 5 to 95. A share of 12 gives 0 and not the setting for 10, so
// the caller has to bring it to a step beforehand; 0 and 100 have no setting either.
int AdhocConfigWrapper::GetBoosterUsageWinrateDelta(int prc) const {
  switch (prc) {
    case 5: return prc5OfBoardRemovedByBoosterWinrateDelta;
    case 10: return prc10OfBoardRemovedByBoosterWinrateDelta;
    case 15: return prc15OfBoardRemovedByBoosterWinrateDelta;
    case 20: return prc20OfBoardRemovedByBoosterWinrateDelta;
    case 25: return prc25OfBoardRemovedByBoosterWinrateDelta;
    case 30: return prc30OfBoardRemovedByBoosterWinrateDelta;
    case 35: return prc35OfBoardRemovedByBoosterWinrateDelta;
    case 40: return prc40OfBoardRemovedByBoosterWinrateDelta;
    case 45: return prc45OfBoardRemovedByBoosterWinrateDelta;
    case 50: return prc50OfBoardRemovedByBoosterWinrateDelta;
    case 55: return prc55OfBoardRemovedByBoosterWinrateDelta;
    case 60: return prc60OfBoardRemovedByBoosterWinrateDelta;
    case 65: return prc65OfBoardRemovedByBoosterWinrateDelta;
    case 70: return prc70OfBoardRemovedByBoosterWinrateDelta;
    case 75: return prc75OfBoardRemovedByBoosterWinrateDelta;
    case 80: return prc80OfBoardRemovedByBoosterWinrateDelta;
    case 85: return prc85OfBoardRemovedByBoosterWinrateDelta;
    case 90: return prc90OfBoardRemovedByBoosterWinrateDelta;
    case 95: return prc95OfBoardRemovedByBoosterWinrateDelta;
  }
  return 0;
}

// A streak of 8 or more gives -1 and doesn't fall back on the setting for 7.
int AdhocConfigWrapper::GetPropabilityForStreakMatch(int maxStreak) const {
  switch (maxStreak) {
    case 5: return probabilityForStreak5Match;
    case 6: return probabilityForStreak6Match;
    case 7: return probabilityForStreak7Match;
  }
  return -1;
}

// Starts at three cards in a row; one or two, and more than seven, change nothing.
int AdhocConfigWrapper::GetPropabilityForNextStackedCard(int stackCardsInARow) const {
  switch (stackCardsInARow) {
    case 3: return probabilityFor3StackedCard;
    case 4: return probabilityFor4StackedCard;
    case 5: return probabilityFor5StackedCard;
    case 6: return probabilityFor6StackedCard;
    case 7: return probabilityFor7StackedCard;
  }
  return -1;
}

// Has settings for the last one or two board cards only. The -1 for other counts must be tested
// before it is compared with a talon length, as every length is greater.
int AdhocConfigWrapper::GetMinTalonLengthForGivenBoardCardsToChangeMatchPropability(
    int boardCardsCount) const {
  switch (boardCardsCount) {
    case 1: return minTalonLengthFor1BoardCardsToChangeMatchProbability;
    case 2: return minTalonLengthFor2BoardCardsToChangeMatchProbability;
  }
  return -1;
}

// Answers for the same counts as the minimum length above. The value comes as it was configured;
// it is not divided by the talon's length here.
int AdhocConfigWrapper::GetPropabilityChangeForGivenBoardCardsWithLongTalon(
    int boardCardsCount) const {
  switch (boardCardsCount) {
    case 1: return probabilityChangeFor1BoardCardsWithLongTalon;
    case 2: return probabilityChangeFor2BoardCardsWithLongTalon;
  }
  return -1;
}

// Only a wrong stack has a probability of its own; a missed match answers -1 and acts through its
// win rate delta alone.
int AdhocConfigWrapper::GetMistakePropabilityChange(MinigameMistakeType mistake) const {
  return mistake == MinigameMistakeType::wrongStack ? probabilityAfterWrongStackMistake : -1;
}

int AdhocConfigWrapper::GetMistakeWinrateDelta(MinigameMistakeType mistake) const {
  switch (mistake) {
    case MinigameMistakeType::missedMatch: return missedMatchMistakeWinRateDelta;
    case MinigameMistakeType::wrongStack: return wrongStackMistakeWinRateDelta;
  }
  // Reached only by a number that is none of the enum's values.
  return 0;
}
