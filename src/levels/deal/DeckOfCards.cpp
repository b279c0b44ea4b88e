/*
 * Keeps the faces that are still to be dealt and chooses among them. The queries pick candidates
 * from the deck, by their match with one card or with the open cards, or sort given ones by the
 * streaks they would allow; GetRandomCard then draws from such a list and takes the face out. A
 * face is in the deck at most once. When a removal empties the deck, it is filled again with the
 * range of values set last, so a draw finds a card.
 */
#include "levels/deal/DeckOfCards.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <stdexcept>

#include "levels/deal/LevelScenarioController.h"
#include "levels/deal/Streaks.h"

namespace {

template <class Condition>
std::vector<Card> CardsThat(const std::vector<Card>& cards, Condition condition) {
  std::vector<Card> chosen;
  chosen.reserve(cards.size());
  std::copy_if(cards.begin(), cards.end(), std::back_inserter(chosen), condition);
  return chosen;
}

int CountMatches(CardValue value, const std::vector<Card>& cards) {
  return static_cast<int>(std::count_if(cards.begin(), cards.end(),
      [value](const Card& card) { return CheckMatch(value, card.value); }));
}

}  // namespace

DeckOfCards::DeckOfCards(LevelScenarioController& levelScenarioController)
    : levelScenarioController(levelScenarioController) {
  // All 13 values in 4 suits, which makes 52 faces.
  FillDecksWithValues(CardValue::Two, CardValue::Ace);
}

void DeckOfCards::FillDecksWithValues(CardValue lowestValue, CardValue highestValue) {
  // None has the highest number, so the smaller one is None only if both are. With a single None
  // the range runs on to Two: Ten and None give the nine values from Ten to Two, because AddToDeck
  // drops the rest.
  if (std::min(lowestValue, highestValue) == CardValue::None) {
    throw std::invalid_argument("A deck needs at least one value of cards");
  }
  this->lowestValue = lowestValue;
  this->highestValue = highestValue;
  allCards.clear();
  FillSingleDeck(lowestValue, highestValue);
  // The size of the full deck; taking cards out doesn't lower it.
  deckCount = static_cast<int>(allCards.size());
}

void DeckOfCards::FillSingleDeck(CardValue lowestValue, CardValue highestValue) {
  // Goes by the numbers of the values, so the order of the two doesn't matter and a range never
  // runs across the step from Two to Ace.
  const auto [first, last] = std::minmax(lowestValue, highestValue);
  for (int value = static_cast<int>(first); value <= static_cast<int>(last); ++value) {
    for (const CardColor color :
        {CardColor::Hearts, CardColor::Diamonds, CardColor::Clubs, CardColor::Spades}) {
      AddToDeck(color, CardValue(value));
    }
  }
}

void DeckOfCards::AddToDeck(CardColor color, CardValue value) {
  const Card card{color, value, "card.normal"};
  if (card.CheckIfCardIsSet() && !IsCardInDeck(color, value)) allCards.push_back(card);
}

bool DeckOfCards::IsCardInDeck(CardColor color, CardValue value) const {
  return std::any_of(allCards.begin(), allCards.end(),
      [&](const Card& card) { return card.color == color && card.value == value; });
}

void DeckOfCards::RemoveCardFromDeck(CardColor color, CardValue value) {
  if (color == CardColor::None || value == CardValue::None) return;

  const auto removed = std::erase_if(
      allCards, [&](const Card& card) { return card.color == color && card.value == value; });
  if (removed == 0) {
    levelScenarioController.DebugMessage("{0} {1} not in deck", ToString(value), ToString(color));
  }
  // The new deck holds every face of the range, also those that already lie on the table.
  if (allCards.empty()) FillSingleDeck(lowestValue, highestValue);
}

Card DeckOfCards::GetRandomCard(int cardsToRemove, const std::vector<Card>& avaliableCards) {
  // An empty list stands for the whole deck. A query that found nothing thus leads to a draw of
  // any face, not to a failure.
  const std::vector<Card>& cards = avaliableCards.empty() ? allCards : avaliableCards;
  // Leaves out that many candidates at the end of the list, but keeps at least one: 10 candidates
  // and 3 to remove leave the first 7.
  const int window = std::max(static_cast<int>(cards.size()) - cardsToRemove, 1);
  // Has to be a copy, since the list may be the deck itself, from which the next line erases the
  // card.
  const Card card = cards[levelScenarioController.SeededRandomRange(0, window)];
  RemoveCardFromDeck(card.color, card.value);
  return card;
}

std::vector<Card> DeckOfCards::GetAllMatchingCardsToSelected(const Card& card) const {
  // Without a value there is nothing to compare, so this query and its opposite both give the
  // whole deck.
  if (card.value == CardValue::None) return allCards;
  return CardsThat(
      allCards, [&](const Card& other) { return CheckMatch(card.value, other.value); });
}

std::vector<Card> DeckOfCards::GetAllNotMatchingCardsToSelected(const Card& card) const {
  if (card.value == CardValue::None) return allCards;
  return CardsThat(
      allCards, [&](const Card& other) { return !CheckMatch(card.value, other.value); });
}

std::vector<Card> DeckOfCards::GetAllMatchingCardsToBoard(
    const std::vector<Card>& currentRevealedCards, int requiredMatches) const {
  std::vector<Card> cards;
  int matches = requiredMatches;
  // Looks for the exact number of matches first, then for more, and only then for one less. If 3
  // are required and the faces have 1, 2 or 5, those with 5 are chosen; if they have 1 or 2, the
  // next round takes those with 2. It ends at one match, and the result may then be empty.
  for (;; --matches) {
    cards = CardsThat(allCards, [&](const Card& card) {
      return CountMatches(card.value, currentRevealedCards) == matches;
    });
    if (!cards.empty()) break;
    cards = CardsThat(allCards,
        [&](const Card& card) { return CountMatches(card.value, currentRevealedCards) > matches; });
    if (!cards.empty() || matches <= 1) break;
  }
  levelScenarioController.DebugMessage(
      "Tried to find cards with {0} matches to board and found cards with {1}", requiredMatches,
      matches);
  return cards;
}

std::vector<Card> DeckOfCards::GetAllNotMatchingCardsToBoard(
    const std::vector<Card>& currentRevealedCards) const {
  return CardsThat(allCards,
      [&](const Card& card) { return CountMatches(card.value, currentRevealedCards) == 0; });
}

DeckOfCards::StreakCandidates DeckOfCards::GetCardsNotExeedingStreakForGivenCards(
    const Card& pileCard, const std::vector<Card>& alreadySetCards,
    const std::vector<Card>& avaliableCards, int minStreak, int maxStreak) const {
  deal::ValueCounts open = deal::CountValues(alreadySetCards);
  const auto streakFrom = [&](CardValue value) {
    // Counting to one more than the maximum is enough to tell that a streak is too long.
    return deal::CountStreak(value, open, maxStreak + 1);
  };
  const auto isInBounds = [=](int streak) { return minStreak <= streak && streak <= maxStreak; };

  // With the new card on the board, a streak may also start with a card that goes on the pile.
  const auto keepsPlayableCardsInBounds = [&](CardValue newValue) {
    // With no value on the pile, no open card can be played yet that would start a streak.
    if (pileCard.value == CardValue::None) return true;
    for (const CardValue playable : {NextCard(pileCard.value), PreviousCard(pileCard.value)}) {
      uint8_t& count = open[static_cast<int>(playable)];
      if (count == 0) continue;
      // The played card leaves the counts and the new one joins them while the streak is measured.
      // With a Five on the pile and an open Four, a new Three is counted among the cards that may
      // follow the Four. Both changes are undone before the next step, as all checks share these
      // counts.
      --count;
      ++open[static_cast<int>(newValue)];
      const int streak = streakFrom(playable);
      --open[static_cast<int>(newValue)];
      ++count;
      if (!isInBounds(streak)) return false;
    }
    return true;
  };

  // Suits play no part, so each value is judged once.
  struct Verdict {
    bool isValid;
    bool isBackup;
  };
  std::optional<Verdict> verdicts[13];
  StreakCandidates candidates;
  for (const Card& card : avaliableCards) {
    // The values must be set, as None would lie behind the 13 entries. AddToDeck keeps it out of
    // the deck.
    auto& verdict = verdicts[static_cast<int>(card.value)];
    if (!verdict) {
      const int streak = streakFrom(card.value);
      // A backup card only has to keep its own streak from being too long; it may be too short, or
      // let a playable card start a wrong one. So each valid card is a backup card, too.
      verdict = {isInBounds(streak) && keepsPlayableCardsInBounds(card.value), streak <= maxStreak};
    }
    if (verdict->isValid) candidates.validCards.push_back(card);
    if (verdict->isBackup) candidates.backupCards.push_back(card);
  }
  return candidates;
}

int DeckOfCards::GetLongestAvaliableStreak(const std::vector<Card>& cards) const {
  constexpr int enough = 1000;  // more cards than any board has
  deal::ValueCounts open = deal::CountValues(cards);
  int longest = 0;
  for (const Card& card : cards) {
    if (card.value == CardValue::None) continue;
    uint8_t& count = open[static_cast<int>(card.value)];
    // The starting card is taken out while its streak is counted, so that it can't follow itself,
    // and is added again as the 1 in the result. Ten, Nine and Eight give 2 cards after the Ten,
    // so 3. Without any cards the answer is still 1.
    --count;
    longest = std::max(longest, deal::CountStreak(card.value, open, enough));
    ++count;
  }
  levelScenarioController.DebugMessage("Longest avaliable streak is equal to {0}", 1 + longest);
  return 1 + longest;
}
