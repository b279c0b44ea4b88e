/*
 * Checks which card values match as neighbours and how suits compare by colour, including cards
 * whose value or suit is None.
 */
#include "levels/deal/Card.h"

#include <doctest/doctest.h>

TEST_CASE("values are neighbours on a ring, whatever their suits") {
  CHECK(CheckMatch(CardValue::Ace, CardValue::King));
  CHECK(CheckMatch(CardValue::Ace, CardValue::Two));
  CHECK_FALSE(CheckMatch(CardValue::Ace, CardValue::Queen));
  CHECK_FALSE(CheckMatch(CardValue::Two, CardValue::None));

  int matches = 0;
  for (CardValue top = CardValue::Ace; top != CardValue::None; top = CardValue(int(top) + 1)) {
    for (CardValue card = CardValue::Ace; card != CardValue::None;
        card = CardValue(int(card) + 1)) {
      if (CheckMatch(top, card)) ++matches;
    }
    CHECK(PreviousCard(NextCard(top)) == top);
  }
  // Each of the 13 values has two neighbours on the ring, so 13 * 2 pairs match.
  CHECK(matches == 26);
}

TEST_CASE("a card without a suit counts as black, but has no colour for others") {
  const Card hearts{CardColor::Hearts, CardValue::Ace};
  const Card clubs{CardColor::Clubs, CardValue::Two};
  const Card unset{CardColor::None, CardValue::Two};

  CHECK(hearts.IsSameColor(CardColor::Diamonds));
  CHECK_FALSE(hearts.IsSameColor(CardColor::Spades));
  CHECK(clubs.IsSameColor(CardColor::Spades));
  // The order matters: the unset card counts as black when it is the one asked, but matches
  // neither black nor red when it is the argument.
  CHECK(unset.IsSameColor(clubs));
  CHECK_FALSE(clubs.IsSameColor(unset));
  CHECK_FALSE(hearts.IsSameColor(unset));

  CHECK(hearts.ToString() == "Ace of Hearts");
  CHECK_FALSE(unset.CheckIfCardIsSet());
}
