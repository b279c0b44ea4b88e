/*
 * Builds settings keys from ids and indexes and reads the rewards stored under them.
 */
#include "model/CurrencyModule.h"

#include <fmt/core.h>

int CurrencyModule::GetTalonCardReward(int index, std::string_view cardKindId) const {
  constexpr std::string_view dropped = "card.";
  std::string key = fmt::format("talon.{}.{}", cardKindId, index);
  // The search goes on from the same position, because erasing moves the rest of the key up to it.
  for (size_t at = 0; (at = key.find(dropped, at)) != std::string::npos;) {
    key.erase(at, dropped.size());
  }
  return settings->GetInt(key);
}

std::string CurrencyModule::GetEpisodeRewardType(std::string_view episodeId, int index) const {
  return settings->GetString(fmt::format("{}.reward.{}.type", episodeId, index));
}

int CurrencyModule::GetEpisodeRewardAmount(std::string_view episodeId, int index) const {
  return settings->GetInt(fmt::format("{}.reward.{}.amount", episodeId, index));
}
