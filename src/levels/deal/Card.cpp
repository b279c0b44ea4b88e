/*
 * Names faces and finds their neighbours on the ring of values. All of it rests on the numbers of
 * the enums, so their order and the tables here must change together.
 */
#include "levels/deal/Card.h"

const char* ToString(CardValue value) {
  constexpr const char* names[] = {"Ace", "King", "Queen", "Jack", "Ten", "Nine", "Eight", "Seven",
      "Six", "Five", "Four", "Three", "Two", "None"};
  return names[static_cast<int>(value)];
}

const char* ToString(CardColor color) {
  constexpr const char* names[] = {"Hearts", "Diamonds", "Clubs", "Spades", "None"};
  return names[static_cast<int>(color)];
}

// Expects a real value; CheckMatch sorts out None before it calls this.
CardValue NextCard(CardValue value) {
  return value == CardValue::Two ? CardValue::Ace : CardValue(static_cast<int>(value) + 1);
}

CardValue PreviousCard(CardValue value) {
  return value == CardValue::Ace ? CardValue::Two : CardValue(static_cast<int>(value) - 1);
}

bool CheckMatch(CardValue value, CardValue other) {
  // Without this test None would match Two, because the step back from None is 13 - 1 = 12.
  if (value == CardValue::None || other == CardValue::None) return false;
  return other == NextCard(value) || other == PreviousCard(value);
}

bool Card::CheckIfCardIsSet() const { return color != CardColor::None && value != CardValue::None; }

bool Card::IsSameColor(CardColor other) const {
  const bool isRed = color <= CardColor::Diamonds;
  return isRed ? other <= CardColor::Diamonds
               : other == CardColor::Clubs || other == CardColor::Spades;
}

std::string Card::ToString() const {
  // The colons are needed, as the member hides the free functions of the same name.
  return std::string(::ToString(value)) + " of " + ::ToString(color);
}
