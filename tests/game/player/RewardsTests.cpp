/*
 * Turns text lists and server messages into rewards, and asks the currency manager what it offers
 * and whether stars can be spent. The two Told overloads flatten a result into one string, so that
 * a single comparison covers ids and order, and amounts where there are some. Where bad input is
 * expected, the logged errors are taken out and checked as well.
 */
#include <fmt/format.h>

#include "game/Garden.h"
#include "mechanics/Reward.h"
#include "player/CurrencyManager.h"
#include "player/ModelToRewardsConverter.h"
#include "protocol/Messages.pb.h"

namespace {

std::string Told(const std::vector<RewardWrapper>& rewards) {
  std::string told;
  for (const auto& [amount, reward] : rewards) {
    told += fmt::format("{} {}, ", amount, reward ? reward->id : "?");
  }
  return told;
}

std::string Told(const std::vector<Ref<Reward>>& rewards) {
  std::string told;
  for (const Ref<Reward>& reward : rewards) told += reward->id + " ";
  return told;
}

}  // namespace

TEST_CASE("rewards are read from two lists, and nothing from lists that don't fit together") {
  Garden garden;
  const auto read = &ModelToRewardsConverter::GetWrappersFromData;
  CHECK(Told(*read("500@2", "CURRENCY@SCISSORS")) == "500 CURRENCY, 2 SCISSORS, ");
  CHECK(read("500@2", "")->empty());

  // The unknown GHOST is dropped together with its amount, and STARS still gets 3: the pairs are
  // kept by position.
  CHECK(Told(*read("1@2@3", "UNDO@GHOST@STARS")) == "1 UNDO, 3 STARS, ");
  CHECK(!read("500", "CURRENCY@SCISSORS"));
  // Reading the amount fails before the id is looked up: the errors below name GHOST once, for the
  // call with three pairs.
  CHECK_THROWS(read("many", "GHOST"));
  CHECK(garden.app.logger->TakeErrors() ==
        std::vector<std::string>{"[CURRENCY] There is no reward with ID : GHOST",
            "Numer of types (2) is not equal to number of amounts (1)"});
}

TEST_CASE("with the wind as a power-up there is no shovel, and shops sell no scissors") {
  Garden garden({{"model/other.json", R"({ "windABEnable": 1 })"}});
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  CHECK(currency.GetDailyDealReward("SCISSORS")->id == "SCISSORS");
  CHECK(currency.GetDailyDealReward("WIND")->id == "WIND");
  CHECK(!currency.GetDailyDealReward("SHOVEL"));
  CHECK(garden.app.logger->TakeErrors().size() == 1);
  // SCISSORS is missing from this list although the daily deal above still gives it.
  CHECK(Told(currency.availableRewards()) ==
        "CURRENCY ENTRIES STARS ADDITIONAL_CARDS WIND UNDO WILD_CARD DOUBLE_CREDITS "
        "FASTER_WATERING ");
}

TEST_CASE("a compensation lists only what it brings, coins and stars before boosters") {
  Garden garden;
  messages::CompensationNotification compensation;
  compensation.set_keys(3);
  // The count of 0 keeps SCISSORS out of the result, while the 3 keys come out as 3 stars.
  for (const auto& [booster, count] : {std::pair{messages::UNDO, 2}, {messages::SCISSORS, 0}}) {
    messages::BoosterCnt& some = *compensation.add_boosters();
    some.set_boosterid(booster);
    some.set_cnt(count);
  }
  CHECK(Told(ModelToRewardsConverter::ConvertCompensationRewards(compensation)) ==
        "3 STARS, 2 UNDO, ");
}

TEST_CASE("stars are spent only when there are enough") {
  Garden garden;
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  currency.SetStars(4);
  CHECK(!currency.TryToBuyStars(5));
  CHECK(currency.starsAmount == 4);
  CHECK(currency.TryToBuyStars(4));
  CHECK(currency.starsAmount == 0);
}
