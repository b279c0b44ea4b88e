#pragma once

#include "library/NumberExtensions.h"

// An amount. Made from a number it has two decimals; what is written to Value stays as it is.
struct Money {
  Money() = default;
  Money(const Decimal& value) : Value(NumberExtensions::Rounded(value, 2)) {}
  operator Decimal() const { return Value; }

  Decimal Value;
};
