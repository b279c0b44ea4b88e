#pragma once

#include <vector>

#include "levels/deal/Card.h"

class LevelScenarioController;

// The faces that may still be dealt in the running level, each suit and value at most once. The
// order counts: a draw hits a card by its place. It is never empty: when the last card leaves, all
// come back.
class DeckOfCards {
 public:
  explicit DeckOfCards(LevelScenarioController& levelScenarioController);

  void FillDecksWithValues(CardValue lowestValue, CardValue highestValue);  // a new deck
  void FillSingleDeck(CardValue lowestValue, CardValue highestValue);       // adds what is missing
  void AddToDeck(CardColor color, CardValue value);
  bool IsCardInDeck(CardColor color, CardValue value) const;
  void RemoveCardFromDeck(CardColor color, CardValue value);

  // Draws one of the given cards, without the last `cardsToRemove` of them, and takes it out of the
  // deck. Where none are given the whole deck stands in.
  Card GetRandomCard(int cardsToRemove, const std::vector<Card>& avaliableCards);

  // The cards of the deck that go on the given card, and those that don't. Everything goes on a
  // card without a face, such as a wild one: both are the whole deck then.
  std::vector<Card> GetAllMatchingCardsToSelected(const Card& card) const;
  std::vector<Card> GetAllNotMatchingCardsToSelected(const Card& card) const;

  // The cards of the deck on which that many of the revealed cards would go. If there are none,
  // those for more, then those for fewer, but at least one.
  std::vector<Card> GetAllMatchingCardsToBoard(
      const std::vector<Card>& currentRevealedCards, int requiredMatches) const;
  std::vector<Card> GetAllNotMatchingCardsToBoard(
      const std::vector<Card>& currentRevealedCards) const;

  // Which of the available cards leave the player a streak within the bounds (`validCards`), and
  // which at least don't exceed them (`backupCards`). A card for the board also lies beside the
  // cards that go on the pile card; a card for the talon, or for an empty pile, has none: Card{}.
  struct StreakCandidates {
    std::vector<Card> validCards;
    std::vector<Card> backupCards;
  };
  StreakCandidates GetCardsNotExeedingStreakForGivenCards(const Card& pileCard,
      const std::vector<Card>& alreadySetCards, const std::vector<Card>& avaliableCards,
      int minStreak, int maxStreak) const;

  int GetLongestAvaliableStreak(const std::vector<Card>& cards) const;

  int deckCount = 0;  // what the deck held when it was new
  std::vector<Card> allCards;

 private:
  LevelScenarioController& levelScenarioController;
  CardValue lowestValue = CardValue::Two;
  CardValue highestValue = CardValue::Ace;
};
