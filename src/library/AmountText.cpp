/*
 * Writes a whole number with the app's separator between groups of three digits.
 */
#include "library/AmountText.h"

#include "engine/App.h"

std::string AmountText(long amount) {
  std::string text = std::to_string(amount);
  const int firstDigit = amount < 0 ? 1 : 0;
  const std::string& separator = App::State<AmountStyle>().separator;
  // Going from the end keeps the remaining positions valid; -123 gets no separator after its sign.
  for (int at = static_cast<int>(text.size()) - 3; at > firstDigit; at -= 3) {
    text.insert(at, separator);
  }
  return text;
}
