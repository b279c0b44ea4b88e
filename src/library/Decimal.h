#pragma once

#include <string>
#include <string_view>

// A number in base ten, as money is counted: 1.005 is exactly that. It has room for 38 digits.
class Decimal {
 public:
  Decimal(long long whole = 0) : Decimal(whole, 0) {}
  explicit Decimal(std::string_view text);  // "-1.005"; throws a sentence when it is no number

  std::string Text() const;           // without zeros at its end
  Decimal Rounded(int places) const;  // halves away from zero

  friend bool operator==(const Decimal&, const Decimal&) = default;

 private:
  __extension__ using Digits = __int128;
  Decimal(Digits digits, int places);

  Digits digits;
  int places;  // how many of them stand behind the point; the last one is no 0
};
