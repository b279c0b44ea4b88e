#pragma once

#include <string>

// How the player's language parts the thousands of a number. TranslationsManager keeps it up to
// date.
struct AmountStyle {
  std::string separator = ",";
};

std::string AmountText(long amount);  // as counters show it: 12,450
