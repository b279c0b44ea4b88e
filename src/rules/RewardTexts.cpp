/*
 * Converts rewards between a list and a pair of texts whose items are joined by "@". Reading
 * splits both texts and pairs the items by position; the two writers walk the same list, so their
 * items keep the same order.
 */
#include "rules/RewardTexts.h"

#include <charconv>
#include <stdexcept>

namespace rules {

namespace {

constexpr char separator = '@';

// The items are views into `text`, which has to outlive them. There is at least one: "500@2" gives
// "500" and "2", "500@" gives "500" and an empty item, and an empty text gives one empty item.
std::vector<std::string_view> SplitItems(std::string_view text) {
  std::vector<std::string_view> items;
  for (size_t start = 0;;) {
    const size_t end = text.find(separator, start);
    // In the last round `end` is npos, and substr cuts the far too large length to what is left.
    items.push_back(text.substr(start, end - start));
    if (end == std::string_view::npos) return items;
    start = end + 1;
  }
}

int ReadAmount(std::string_view text) {
  int amount = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), amount);
  // The whole text must be used up, so "5x", "2.5" and an empty item are refused. "-5" is read,
  // but a plus sign or a blank in front is not.
  if (error == std::errc() && end == text.data() + text.size()) return amount;
  throw std::invalid_argument("The amount \"" + std::string(text) + "\" is no whole number");
}

}  // namespace

std::vector<RewardText> ReadRewardTexts(std::string_view amounts, std::string_view types) {
  // Caught before splitting, which would make one empty item of an empty text.
  if (amounts.empty() || types.empty()) return {};
  const auto typeItems = SplitItems(types), amountItems = SplitItems(amounts);
  // After this check one index is valid in both lists.
  if (typeItems.size() != amountItems.size()) {
    throw std::invalid_argument("Numer of types (" + std::to_string(typeItems.size()) +
                                ") is not equal to number of amounts (" +
                                std::to_string(amountItems.size()) + ")");
  }
  std::vector<RewardText> rewards;
  for (size_t i = 0; i < typeItems.size(); ++i) {
    rewards.push_back({std::string(typeItems[i]), ReadAmount(amountItems[i])});
  }
  return rewards;
}

std::string RewardTypes(const std::vector<RewardText>& rewards) {
  std::string types;
  for (const RewardText& reward : rewards) types += (types.empty() ? "" : "@") + reward.id;
  return types;
}

// No rewards give an empty text, which ReadRewardTexts reads as no rewards again.
std::string RewardAmounts(const std::vector<RewardText>& rewards) {
  std::string amounts;
  for (const RewardText& reward : rewards) {
    amounts += (amounts.empty() ? "" : "@") + std::to_string(reward.amount);
  }
  return amounts;
}

}  // namespace rules
