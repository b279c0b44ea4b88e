/*
 * Tests the deck that a LevelScenarioController owns: how it is filled, drawn from and refilled,
 * and how it picks cards by their matches and streaks. Draws are random, so the tests check what
 * holds for any draw, or leave so few cards that the value is certain.
 */
#include "levels/deal/DeckOfCards.h"

#include <doctest/doctest.h>

#include "levels/deal/LevelScenarioController.h"

namespace {

std::vector<Card> CardsOf(std::initializer_list<CardValue> values) {
  std::vector<Card> cards;
  for (const CardValue value : values) cards.push_back({CardColor::Clubs, value});
  return cards;
}

}  // namespace

TEST_CASE("a new deck lies in order of values, then suits") {
  LevelScenarioController deal;
  deal.deck.FillDecksWithValues(CardValue::Ten, CardValue::Ace);
  // From Ten up to Ace are five values in four suits. Aces take places 0 to 3 and Kings begin at
  // 4, so place 5 is the second King.
  REQUIRE(deal.deck.deckCount == 20);
  CHECK(deal.deck.allCards[0].ToString() == "Ace of Hearts");
  CHECK(deal.deck.allCards[5].ToString() == "King of Diamonds");
  CHECK(deal.deck.allCards[19].ToString() == "Ten of Spades");

  CHECK_THROWS(deal.deck.FillDecksWithValues(CardValue::None, CardValue::None));
}

TEST_CASE("a deck fills itself again when its last card leaves") {
  LevelScenarioController deal;
  DeckOfCards& deck = deal.deck;
  deck.FillDecksWithValues(CardValue::Two, CardValue::Two);
  // Were the Two of Hearts added twice, three draws would leave two cards and not one.
  deck.AddToDeck(CardColor::Hearts, CardValue::Two);  // is there already
  for (int i = 0; i < 3; ++i) deck.GetRandomCard(0, deck.allCards);
  REQUIRE(deck.allCards.size() == 1);

  const Card last = deck.allCards[0];
  deck.RemoveCardFromDeck(last.color, CardValue::Ace);  // isn't there
  CHECK(deck.IsCardInDeck(last.color, last.value));
  deck.RemoveCardFromDeck(last.color, last.value);
  CHECK(deck.allCards.size() == 4);
}

TEST_CASE("a draw leaves out the end of the deck, but always finds a card") {
  LevelScenarioController deal;
  for (int i = 0; i < 30; ++i) {
    deal.deck.FillDecksWithValues(CardValue::Two, CardValue::Ace);
    // Leaving out the last 48 of 52 cards leaves the four at the front, the Aces. The deck is
    // filled anew each round, because a draw takes its card out.
    CHECK(deal.deck.GetRandomCard(48, deal.deck.allCards).value == CardValue::Ace);
  }
  CHECK(deal.deck.GetRandomCard(60, deal.deck.allCards).value <= CardValue::King);
  CHECK(deal.deck.GetRandomCard(0, {}).CheckIfCardIsSet());
  // The 30 draws of the loop and the two after it, also the one from an empty list.
  CHECK(deal.randomRun == 32);
}

TEST_CASE("cards are found by how many free cards would go on them") {
  LevelScenarioController deal;
  const auto valuesFor = [&](const std::vector<Card>& free, int matches) {
    std::string values;
    for (const Card& card : matches == 0 ? deal.deck.GetAllNotMatchingCardsToBoard(free)
                                         : deal.deck.GetAllMatchingCardsToBoard(free, matches)) {
      if (card.color == CardColor::Hearts) values += std::string(ToString(card.value)) + " ";
    }
    return values;
  };
  // Queen lies next to both King and Jack, Ace only to King, Ten only to Jack. The None adds no
  // match.
  const std::vector<Card> free = CardsOf({CardValue::King, CardValue::Jack, CardValue::None});
  CHECK(valuesFor(free, 2) == "Queen ");
  CHECK(valuesFor(free, 1) == "Ace Ten ");
  CHECK(valuesFor(free, 0) == "King Jack Nine Eight Seven Six Five Four Three Two ");

  // One free card cannot give two matches, and the cards that match it are returned instead.
  CHECK(valuesFor(CardsOf({CardValue::King}), 2) == "Ace Queen ");
  CHECK(valuesFor({}, 1) == "");
}

TEST_CASE("everything goes on a card without a face") {
  LevelScenarioController deal;
  CHECK(deal.deck.GetAllMatchingCardsToSelected(Card{}).size() == 52);
  CHECK(deal.deck.GetAllNotMatchingCardsToSelected(Card{}).size() == 52);
}

TEST_CASE("a new board card must not make a streak too long for any playable card") {
  LevelScenarioController deal;
  const std::vector<Card> free = CardsOf({CardValue::Queen, CardValue::Ten, CardValue::None});
  const std::vector<Card> choice = CardsOf({CardValue::Jack, CardValue::Six, CardValue::King});
  const auto validFor = [&](const Card& pileCard, int minStreak) {
    std::string values;
    const auto candidates =
        deal.deck.GetCardsNotExeedingStreakForGivenCards(pileCard, free, choice, minStreak, 1);
    CHECK(candidates.backupCards.size() == 3);
    for (const Card& card : candidates.validCards)
      values += std::string(ToString(card.value)) + " ";
    return values;
  };
  // The Jack alone leads to one more card. But Queen, Jack and Ten are a run, and the Queen goes on
  // a King.
  CHECK(validFor(Card{}, 0) == "Jack Six King ");
  CHECK(validFor({CardColor::Hearts, CardValue::King}, 0) == "Six King ");
  // Six has no neighbour among the free Queen and Ten, so it falls out once a streak of at least 1
  // is asked for.
  CHECK(validFor(Card{}, 1) == "Jack King ");
}

TEST_CASE("the longest streak of a board without neighbours is one card") {
  LevelScenarioController deal;
  CHECK(deal.deck.GetLongestAvaliableStreak(CardsOf({CardValue::Ace, CardValue::Ten})) == 1);
  CHECK(deal.deck.GetLongestAvaliableStreak(
            CardsOf({CardValue::Ace, CardValue::King, CardValue::Queen, CardValue::None})) == 3);

  // A whole board of free cards has more runs than anybody could count.
  std::vector<Card> board;
  // The values go round the ring in order, 12 being followed by 0, so the board as it is laid is
  // already a run of 60.
  for (int i = 0; i < 60; ++i) board.push_back({CardColor::Hearts, CardValue(i % 13)});
  CHECK(deal.deck.GetLongestAvaliableStreak(board) >= 60);
}
