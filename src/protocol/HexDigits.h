/*
 * Writes bytes as text, the high half first: 0x5B becomes "5b".
 */
#pragma once

#include <span>
#include <string>

// Two lower-case digits a byte.
inline std::string HexDigits(std::span<const unsigned char> bytes) {
  std::string digits;
  for (const unsigned char byte : bytes)
    for (const int half : {byte >> 4, byte & 15}) digits += "0123456789abcdef"[half];
  return digits;
}
