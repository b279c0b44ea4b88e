#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace rules {

struct RewardText {
  std::string id;  // "CURRENCY", "SCISSORS", …
  int amount = 0;

  bool operator==(const RewardText&) const = default;
};

// Rewards travel as two texts of equally many items: "CURRENCY@SCISSORS" and "500@2". One empty
// text means no rewards. Throws std::invalid_argument, with a sentence for the log, when the counts
// differ or an amount is no whole number.
std::vector<RewardText> ReadRewardTexts(std::string_view amounts, std::string_view types);

std::string RewardTypes(const std::vector<RewardText>& rewards);
std::string RewardAmounts(const std::vector<RewardText>& rewards);

}  // namespace rules
