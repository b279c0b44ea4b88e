#include "server/subjects/Wheel.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "rules/Jackpot.h"
#include "server/Chance.h"
#include "server/GameContent.h"
#include "server/Subject.h"

// The free wheel stands before some levels. It is booked when it is spun, and the game adds what it
// brings by itself. Then the paid wheel comes, whose spins are bought: what one has drawn stays
// until it is paid, so that nobody can draw again by cancelling.

namespace {

using Parts = google::protobuf::RepeatedPtrField<records::WheelSettings::Part>;

const records::WheelSettings& WheelSettings(const Turn& turn) {
  return turn.content.settings.wheel();
}

// The wheels stand before the levels `every`, twice `every` and so on, counted from 0.
int NextWheelAfter(const Turn& turn, int level) {
  constexpr int never = 1'000'000;
  const int every =
      WheelSettings(turn).everylevels() > 0 ? WheelSettings(turn).everylevels() : never;
  return (level / every + 1) * every;
}

std::string Describe(const Parts& parts) {
  nlohmann::ordered_json wheel;
  for (int i = 0; i < parts.size(); ++i) {
    const std::string key = "part." + std::to_string(i) + ".";
    wheel[key + "amount"] = RewardAmounts(parts[i].rewards());
    wheel[key + "type"] = RewardTypes(parts[i].rewards());
    wheel[key + "color"] = parts[i].color();
  }
  return wheel.dump();
}

messages::WheelModelResponse SendWheel(Turn& turn, const messages::WheelModelRequest& request) {
  records::Wheel& wheel = *turn.player.mutable_wheel();
  const bool isFree = request.super() == 0;
  const Parts& parts = isFree ? WheelSettings(turn).free() : WheelSettings(turn).paid();
  messages::WheelModelResponse reply;  // without a text the game opens nothing
  if (parts.empty() || (isFree && LevelsToFreeWheel(turn) > 0)) return reply;

  // After a free spin the jackpot grows before the first paid one, else only after it.
  if (!isFree) {
    wheel.set_jackpothasgrown(wheel.isfree());
    wheel.set_isalltime(request.alltime());
  }
  wheel.set_isfree(isFree);

  reply.set_wheel(Describe(parts));
  reply.set_itemid(WheelSettings(turn).itemid());  // also of the paid wheel that follows a free one
  return reply;
}

int SpinFree(Turn& turn) {
  records::Wheel& wheel = *turn.player.mutable_wheel();
  if (LevelsToFreeWheel(turn) == 0) {
    const Parts& parts = WheelSettings(turn).free();
    wheel.set_lastpart(PickOne(parts));
    wheel.set_spunat(turn.player.progress().levelprogress());
    Book(turn, parts[wheel.lastpart()].rewards());
  }
  return wheel.lastpart();
}

int SpinPaid(Turn& turn) {
  records::Wheel& wheel = *turn.player.mutable_wheel();
  if (!wheel.has_unpaidpart()) wheel.set_unpaidpart(PickOne(WheelSettings(turn).paid()));
  return wheel.unpaidpart();
}

messages::WheelRewardResponse Spin(Turn& turn, const messages::WheelRewardRequest& request) {
  const bool isFree = request.super() == 0;
  messages::WheelRewardResponse reply;
  reply.set_modelid(WheelSettings(turn).modelid());
  if ((isFree ? WheelSettings(turn).free() : WheelSettings(turn).paid()).empty()) return reply;

  reply.set_reward(isFree ? SpinFree(turn) : SpinPaid(turn));
  return reply;
}

// The map has more levels than can be played yet, and wants two more wheels than it has places for.
void TellWheels(Turn& turn, messages::InitResponse& progress) {
  const auto isOnMap = [&](int level) {
    return turn.content.model.HasString("level.order.number." + std::to_string(level + 1));
  };
  int wheel = NextWheelAfter(turn, 0);
  for (; isOnMap(wheel); wheel = NextWheelAfter(turn, wheel)) progress.add_wheelslevels(wheel);
  progress.add_wheelslevels(wheel);
  progress.add_wheelslevels(NextWheelAfter(turn, wheel));
}

}  // namespace

int LevelsToFreeWheel(const Turn& turn) {
  const int progress = turn.player.progress().levelprogress();
  const int next = NextWheelAfter(turn, turn.player.wheel().spunat());
  return next <= progress ? 0 : NextWheelAfter(turn, progress) - progress;
}

void CloseWheel(Turn& turn) { turn.player.mutable_wheel()->set_isfree(false); }

Rewards TakePaidSpin(Turn& turn, int number) {
  const int part = SpinPaid(turn);
  records::Wheel& wheel = *turn.player.mutable_wheel();
  wheel.clear_unpaidpart();

  Rewards won = WheelSettings(turn).paid(part).rewards();
  const bool hasJackpot = part == 0 && !wheel.isalltime();
  constexpr int mostSpins = 100;
  for (int spin = wheel.jackpothasgrown() ? 0 : 1; hasJackpot && spin < std::min(number, mostSpins);
       ++spin) {
    won[0].set_amount(
        rules::NextJackpot(won[0].amount(), turn.content.model.GetInt("wheelJackpotProgressPrc")));
  }
  return won;
}

const Subject subjects::wheel = {.answers = {To(SendWheel), To(Spin)}, .tellAtStart = TellWheels};
