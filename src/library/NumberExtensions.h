/*
 * Checks the number of places before rounding, so a bad count throws even when nothing needs
 * rounding.
 */
#pragma once

#include <stdexcept>

#include "library/Decimal.h"

class NumberExtensions {
 public:
  static Decimal Rounded(const Decimal& value, int decimals) {  // halves away from zero
    if (decimals < 0 || decimals > 28) throw std::out_of_range("A number has 0 to 28 decimals");
    return value.Rounded(decimals);
  }
};
