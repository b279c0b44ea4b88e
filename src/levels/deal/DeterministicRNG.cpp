#include "levels/deal/DeterministicRNG.h"

int DeterministicRNG::Next(int lowerBound, int upperBound) {
  // Single precision at each step: its rounding decides some draws, and old seeds count on them.
  const uint32_t range = static_cast<uint32_t>(upperBound) - static_cast<uint32_t>(lowerBound);
  const float share = static_cast<float>(NextUInt32()) * 0x1p-32f;
  const float offset = share * static_cast<float>(static_cast<int32_t>(range));

  const int64_t drawn = int64_t{lowerBound} + static_cast<int64_t>(offset);
  if (upperBound > lowerBound && drawn >= upperBound) return upperBound - 1;
  return static_cast<int>(drawn);
}
