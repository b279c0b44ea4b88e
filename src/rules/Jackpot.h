#pragma once

namespace rules {

// The jackpot of the paid wheel after it has been shown once more. The game shows it and the server
// pays it, so both must come to the same coins: this is computed in single precision.
int NextJackpot(int jackpot, int growthPercent);

}  // namespace rules
