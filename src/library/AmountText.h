#pragma once

#include <string>

// How the player's language writes numbers. TranslationsManager keeps it up to date.
struct AmountStyle {
  std::string separator = ",";  // of thousands
  std::string point = ".";      // before a fraction
};

std::string AmountText(long amount);  // as counters show it: 12,450
