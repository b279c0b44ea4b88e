#include "server/subjects/Gifts.h"

#include "server/GameContent.h"
#include "server/Subject.h"
#include "server/subjects/Balances.h"

namespace {

// The game takes the coins and stars off once more, shows the gift, and adds all of it when the
// player accepts. So what it hears first has the coins and stars, but not yet the rest.
void BookAndTell(Turn& turn, const messages::CompensationNotification& gift) {
  AddCoins(turn.player, gift.coins());
  AddStars(turn.player, gift.keys());
  turn.Push(PlayerRecord(turn.player), Keep::Not);
  turn.Push(gift, Keep::TillHeard);

  AddFreeEntries(turn.player, gift.freeentries());
  for (const messages::BoosterCnt& boosters : gift.boosters())
    if (messages::Booster_IsValid(boosters.boosterid()))
      AddBoosters(turn.player, boosters.boosterid(), boosters.cnt());
}

void RewardUpdate(Turn& turn) {
  const Rewards& rewards = turn.content.settings.gameversion().updaterewards();
  const bool hasUpdated =
      !turn.player.appversion().empty() && turn.player.appversion() != turn.appVersion;
  turn.player.set_appversion(turn.appVersion);
  if (!hasUpdated || rewards.empty()) return;

  Book(turn, rewards);
  messages::GameUpdateNotification thanks;
  thanks.set_rewards(RewardTypes(rewards));
  thanks.set_amounts(RewardAmounts(rewards));
  turn.Push(thanks, Keep::TillHeard);
}

void BringGifts(Turn& turn) {
  records::Account waiting;
  waiting.mutable_gifts()->Swap(turn.player.mutable_gifts());
  for (const auto& gift : waiting.gifts()) BookAndTell(turn, gift);
  RewardUpdate(turn);
}

}  // namespace

void Give(Turn& turn, const messages::CompensationNotification& gift) {
  if (turn.player.hasstarted()) {
    BookAndTell(turn, gift);
  } else {
    *turn.player.add_gifts() = gift;
  }
}

const Subject subjects::gifts = {.gameHasStarted = BringGifts};
