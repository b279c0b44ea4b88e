/*
 * Reads and writes the stars of single levels in an array of 32-bit words, sixteen levels to a
 * word. Level 17 lies in word 1, in the bits 2 and 3.
 */
#include "rules/LevelStars.h"

#include <algorithm>

namespace rules {

int GetLevelStars(std::span<const int32_t> grading, int level) {
  const size_t word = level / 16;
  if (level < 1 || word >= grading.size()) return 0;
  // Unsigned, so that level 15, whose bits are the topmost, brings no sign along.
  return static_cast<uint32_t>(grading[word]) >> (2 * (level % 16)) & 3;
}

void SetLevelStars(std::vector<int32_t>& grading, int level, int stars) {
  if (level < 1) return;
  const size_t word = level / 16;
  // New words are zero, so the levels skipped over have no stars.
  if (word >= grading.size()) grading.resize(word + 1);
  const int shift = 2 * (level % 16);
  const uint32_t others = static_cast<uint32_t>(grading[word]) & ~(3u << shift);
  const uint32_t own = static_cast<uint32_t>(std::clamp(stars, 0, 3)) << shift;
  grading[word] = static_cast<int32_t>(others | own);
}

}  // namespace rules
