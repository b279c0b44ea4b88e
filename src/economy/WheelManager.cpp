/*
 * Fetches what lies on the wheel of fortune and keeps it for the game. Both openers go through
 * StartWheel, which notes the wheel's number and kind and asks the server; OnWheelStarted reads
 * the answer into wheelContents and queues the screen only if that worked. ChangeJackpot and the
 * getters use wheelContents, so GenerateWheelContent must have succeeded before: their at() throws
 * on an empty list.
 */
#include "economy/WheelManager.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "economy/WheelOfFortuneState.h"
#include "engine/Log.h"
#include "mechanics/CurrencyReward.h"
#include "model/ModelManager.h"
#include "model/WheelModule.h"
#include "player/CurrencyManager.h"
#include "player/ModelToRewardsConverter.h"
#include "protocol/Messages.h"
#include "rules/Jackpot.h"
#include "screens/StateMachineManager.h"

DESCRIBE(WheelManager)

static bool IsCoins(const RewardWrapper& reward) {
  return reward.reward->GetType().Is(CurrencyReward::type);
}

void WheelManager::Init() {
  NetworkManager::Hear<messages::WateringWaitTimeResponse>(
      Do([this](const messages::WateringWaitTimeResponse& answer) {
        lvlToNextWheel = answer.lvltonextwheel();
      }));
}

// ---- Opening

void WheelManager::StartWheelFree() { StartWheel(0, false); }
void WheelManager::StartWheelPremium(bool allTime) { StartWheel(1, allTime); }

// Once, however often an impatient finger asks for it.
void WheelManager::StartWheel(int number, bool allTime) {
  // Both replies clear the flag again, so a failed request can be repeated.
  if (std::exchange(isStarting, true)) return;
  hasOpened = true;
  // Number and kind are set before asking, because GetWheelContent sends them.
  wheelNumber = number;
  isAllTimeWheel = allTime;
  GetWheelContent({Do(&WheelManager::OnWheelStarted), Do([this] { isStarting = false; })});
}

void WheelManager::GetWheelContent(Reply<messages::WheelModelResponse> then) {
  Get<NetworkManager>()->SendContentRequest(wheelNumber, isAllTimeWheel, std::move(then));
}

void WheelManager::OnWheelStarted(const messages::WheelModelResponse& answer) {
  // Cleared before the contents are judged, or an unfit wheel would block every later opening.
  isStarting = false;
  if (answer.wheel().empty() || !GenerateWheelContent(answer.wheel())) return;
  auto wheel = std::make_shared<WheelOfFortuneStateParameter>();
  wheel->itemId = answer.itemid();
  wheel->startWithFree = wheelNumber == 0;
  TheScreens().EnqueueState(
      "MainHubState", Do([wheel] { TheScreens().PushState<WheelOfFortuneState>(wheel); }));
}

bool WheelManager::GenerateWheelContent(const std::string& model) {
  std::vector<WheelContent> parts;
  try {
    const auto wheel = nlohmann::json::parse(model);
    for (int i = 0; i < numberOfWheelParts; ++i) {
      const auto value = [&](const char* field) {
        // The keys run from part.0.amount to part.7.color. A missing one throws and rejects the
        // whole wheel at once; a null one only skips its part, and the count below then rejects
        // the wheel.
        return wheel.at(fmt::format("part.{}.{}", i, field));
      };
      const auto amounts = value("amount"), types = value("type"), color = value("color");
      if (amounts.is_null() || types.is_null() || color.is_null()) continue;
      const auto rewards = ModelToRewardsConverter::GetWrappersFromData(amounts, types);
      if (rewards && !rewards->empty()) parts.push_back({*rewards, color});
    }
  } catch (const std::exception& error) {
    LogError(std::string("Wheel: its contents can't be read: ") + error.what());
    return false;
  }
  if (parts.size() != numberOfWheelParts) {
    LogError(fmt::format("Current wheel contains only {} valid rewards of {} required",
        parts.size(), numberOfWheelParts));
    return false;
  }
  // Replaced only when all eight parts are good, so a refused model leaves the former contents in
  // place.
  wheelContents = std::move(parts);
  return true;
}

// ---- The jackpot lies in the first part.

void WheelManager::ChangeJackpot() {
  auto& jackpot = wheelContents.at(0).rewardWrappers;
  if (jackpot.size() != 1 || !IsCoins(jackpot[0])) return LogError("Jackpot is messed up");
  // The all-time wheel's jackpot doesn't grow, but it has been checked like the others.
  if (isAllTimeWheel) return;
  const int growth = ModelManager::GetModule<WheelModule>()->GetWheelJackpotProgressPrc();
  jackpot[0].amount = rules::NextJackpot(jackpot[0].amount, growth);
}

// ---- What was won

int WheelManager::GetCoins(int part) const {
  int coins = 0;
  for (const RewardWrapper& won : wheelContents.at(part).rewardWrappers) {
    if (IsCoins(won)) coins += won.amount;
  }
  return coins;
}

std::string WheelManager::GetRewardText(int part) const {
  std::string text;
  for (const RewardWrapper& won : wheelContents.at(part).rewardWrappers) {
    // Each entry ends in @, the last one too: 500 of CURRENCY and 2 of an id X give
    // CURRENCY_500@X_2@.
    text += fmt::format("{}_{}@", won.reward->id, won.amount);
  }
  return text;
}
