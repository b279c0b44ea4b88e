#pragma once

#include <cstdint>
#include <string>

class Reader;
class Writer;

// An amount of money, exact to a millionth: 1.15 is no number that a float could hold. Content
// writes it as a text, "1.15".
struct Price {
  int64_t millionths = 0;

  uint32_t Hundredths() const;  // what is smaller is cut off
  std::string ToText() const;   // "4.99", rounded
  std::string Shown() const;    // as the player's language writes it: "4,99"
};

Price ReadPrice(const std::string& text);  // throws a sentence for what is no price

void Read(Reader&, Price&);
void Write(Writer&, const Price&);
