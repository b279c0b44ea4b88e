/*
 * Raises the jackpot by a percentage, caps it and rounds it down to whole steps of 10'000.
 */
#include "rules/Jackpot.h"

namespace rules {

int NextJackpot(int jackpot, int growthPercent) {
  constexpr int step = 10'000;
  constexpr float highest = 2'000'000'000;
  const float grown = static_cast<float>(growthPercent + 100) / 100 * static_cast<float>(jackpot);
  // The cap comes before the cast, so the value fits an int. 10'000 grown by 50 percent is 15'000
  // and falls back to 10'000.
  return static_cast<int>(grown < highest ? grown : highest) / step * step;
}

}  // namespace rules
