#pragma once

#include <string>

// As counters show it: 12,450.
inline std::string AmountText(long amount) {
  std::string text = std::to_string(amount);
  const int firstDigit = amount < 0 ? 1 : 0;
  for (int at = static_cast<int>(text.size()) - 3; at > firstDigit; at -= 3) text.insert(at, ",");
  return text;
}
