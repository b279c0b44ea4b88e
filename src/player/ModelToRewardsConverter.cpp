/*
 * Turns reward texts and compensation notices into pairs of amount and reward. GetWrappersFromData
 * splits both texts and pairs them by index, with ReadAmount for the numbers;
 * ConvertCompensationRewards takes its amounts from the message's fields. Both look the rewards up
 * in CurrencyManager.
 */
#include "player/ModelToRewardsConverter.h"

#include <fmt/format.h>

#include <charconv>
#include <stdexcept>

#include "engine/Log.h"
#include "library/StringExtensions.h"
#include "mechanics/Reward.h"
#include "player/CurrencyManager.h"
#include "protocol/Messages.pb.h"

// The whole text has to be the number: "500" gives 500, while "5x", " 5", "+5", an empty text or
// one too large for an int throws.
static int ReadAmount(const std::string& text) {
  int amount = 0;
  const char* end = text.data() + text.size();
  const auto read = std::from_chars(text.data(), end, amount);
  if (read.ec == std::errc() && read.ptr == end) return amount;
  throw std::runtime_error("\"" + text + "\" is no amount of a reward");
}

std::optional<std::vector<RewardWrapper>> ModelToRewardsConverter::GetWrappersFromData(
    const std::string& amounts, const std::string& types) {
  std::vector<RewardWrapper> rewards;
  // One empty text is enough for an empty list, which is no error; only a mismatch below gives
  // nullopt.
  if (amounts.empty() || types.empty()) return rewards;

  const auto ids = StringExtensions::SplitToList(types, separator);
  const auto counts = StringExtensions::SplitToList(amounts, separator);
  if (ids.size() != counts.size()) {
    LogError(fmt::format(
        "Numer of types ({}) is not equal to number of amounts ({})", ids.size(), counts.size()));
    return std::nullopt;
  }

  for (size_t i = 0; i < ids.size(); ++i) {
    // Read before the reward is looked up, so a bad amount throws even beside an unknown id.
    const int amount = ReadAmount(counts[i]);
    const Ref<Reward> reward = Manager::Get<CurrencyManager>()->GetDailyDealReward(ids[i]);
    if (reward) rewards.push_back({amount, reward});
  }
  return rewards;
}

std::vector<RewardWrapper> ModelToRewardsConverter::ConvertCompensationRewards(
    const messages::CompensationNotification& compensation) {
  std::vector<RewardWrapper> rewards;
  const auto add = [&](int amount, const std::string& id) {
    // Fields at zero are things the compensation doesn't contain.
    if (amount <= 0) return;
    rewards.push_back({amount, Manager::Get<CurrencyManager>()->GetDailyDealReward(id)});
  };
  add(compensation.coins(), "CURRENCY");
  add(compensation.freeentries(), "ENTRIES");
  add(compensation.keys(), "STARS");
  for (const messages::BoosterCnt& booster : compensation.boosters()) {
    add(booster.cnt(), messages::Booster_Name(booster.boosterid()));
  }
  return rewards;
}
