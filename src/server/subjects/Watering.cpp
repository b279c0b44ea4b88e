#include <algorithm>

#include "rules/Tiers.h"
#include "server/GameContent.h"
#include "server/Subject.h"
#include "server/subjects/Balances.h"
#include "server/subjects/Wheel.h"

namespace {

int SecondsToWatering(Turn& turn) {
  // A clock that was ahead when the wait began, and has been set right, doesn't make it longer.
  records::Watering& watering = *turn.player.mutable_watering();
  const double longestWait = turn.content.settings.watering().waitseconds();
  watering.set_readyat(std::min(watering.readyat(), turn.now + longestWait));
  return static_cast<int>(std::max(watering.readyat() - turn.now, 0.0));
}

// The game asks when the garden opens, and when the wheel of fortune has closed.
messages::WateringWaitTimeResponse SendWateringTime(
    Turn& turn, const messages::WateringWaitTimeRequest&) {
  CloseWheel(turn);

  messages::WateringWaitTimeResponse reply;
  reply.set_time(SecondsToWatering(turn));
  reply.set_lvltonextwheel(LevelsToFreeWheel(turn));
  return reply;
}

messages::WateringUseResponse UseWatering(Turn& turn, const messages::WateringUseRequest&) {
  records::Account& player = turn.player;
  messages::WateringUseResponse reply;
  reply.set_success(SecondsToWatering(turn) == 0);
  if (reply.success()) {
    AddCoins(player, rules::GetAmountAtTier(turn.content.model, rules::wateringReward,
                         player.progress().levelprogress()));
    const bool isFaster = turn.now < player.watering().fasteruntil();
    const int wait = turn.content.settings.watering().waitseconds() / (isFaster ? 2 : 1);
    player.mutable_watering()->set_readyat(turn.now + wait);
  }
  reply.set_currency(player.player().currency());
  reply.set_time(SecondsToWatering(turn));
  return reply;
}

}  // namespace

const Subject subjects::watering = {.answers = {To(SendWateringTime), To(UseWatering)}};
