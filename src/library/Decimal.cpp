/*
 * Stores a number as an integer and a count of decimal places, so no binary fraction gets in. The
 * private constructor strips trailing zeros, which lets equality compare the two fields directly.
 */
#include "library/Decimal.h"

#include <fmt/format.h>

#include <stdexcept>

Decimal::Decimal(Digits digits, int places) : digits(digits), places(places) {
  // 1.50 comes as 150 with 2 places and becomes 15 with 1; zero ends with 0 places.
  for (; this->places > 0 && this->digits % 10 == 0; --this->places) this->digits /= 10;
}

Decimal::Decimal(std::string_view text) : Decimal() {
  constexpr int mostDigits = 38;
  const bool isNegative = text.starts_with('-');
  const size_t point = std::min(text.find('.'), text.size());
  Digits read = 0;
  int count = 0;
  for (size_t i = isNegative; i < text.size(); ++i) {
    // Only the first point is skipped; a second one fails the digit check and throws.
    if (i == point) continue;
    if (text[i] < '0' || text[i] > '9' || ++count > mostDigits) {
      throw std::invalid_argument("This is no number, or too long: " + std::string(text));
    }
    read = read * 10 + (text[i] - '0');
  }
  if (count == 0) throw std::invalid_argument("This is no number: " + std::string(text));
  const size_t behindPoint = point == text.size() ? 0 : text.size() - point - 1;
  *this = Decimal(isNegative ? -read : read, static_cast<int>(behindPoint));
}

std::string Decimal::Text() const {
  // Pads so that a digit stands before the point: 5 with 3 places gives 0005, then 0.005.
  std::string text = fmt::format("{:0{}}", digits < 0 ? -digits : digits, places + 1);
  if (places > 0) text.insert(text.size() - places, 1, '.');
  return digits < 0 ? "-" + text : text;
}

Decimal Decimal::Rounded(int wanted) const {
  if (wanted >= places) return *this;
  Digits unit = 1;
  for (int i = wanted; i < places; ++i) unit *= 10;
  // Division cuts towards zero, so half a unit is added with the number's sign: 1.005 to 2 places
  // is (1005 + 5) / 10 = 101, or 1.01.
  const Digits half = digits < 0 ? -unit / 2 : unit / 2;
  return Decimal((digits + half) / unit, wanted);
}
