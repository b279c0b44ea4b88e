#pragma once

#include <string>

// The values form a ring in which neighbours match: Ace, King, Queen … Three, Two, and Ace again.
// Files hold these numbers.
enum class CardValue {
  Ace,
  King,
  Queen,
  Jack,
  Ten,
  Nine,
  Eight,
  Seven,
  Six,
  Five,
  Four,
  Three,
  Two,
  None  // still to be chosen
};
enum class CardColor { Hearts, Diamonds, Clubs, Spades, None };  // the suit

const char* ToString(CardValue value);
const char* ToString(CardColor color);

CardValue NextCard(CardValue value);      // Ace gives King, Two gives Ace
CardValue PreviousCard(CardValue value);  // King gives Ace, Ace gives Two

// Whether the values are neighbours on the ring. None has no neighbour.
bool CheckMatch(CardValue value, CardValue other);

// A card's face, and the id of its kind ("card.normal", "card.wild" …).
struct Card {
  CardColor color = CardColor::None;
  CardValue value = CardValue::None;
  std::string cardId;

  bool CheckIfCardIsSet() const;  // both suit and value are chosen

  // Whether both suits are red, or both black. This card counts as black without a suit, the other
  // one then has no colour at all.
  bool IsSameColor(CardColor other) const;
  bool IsSameColor(const Card& other) const { return IsSameColor(other.color); }

  std::string ToString() const;  // "Ace of Hearts"
  bool operator==(const Card&) const = default;
};
