/*
 * Changes what an account owns. Coins, stars, free entries and boosters are added through AddTo,
 * whether the game reports a gain or another subject books one, so a debt or an overflow can't be
 * stored that way. Rewards are lists of ids with amounts: Book looks each id up among the boosters
 * and in the table of kinds, while RewardTypes and RewardAmounts write the same list as two
 * strings that match by position. PlayerRecord makes the copy of the account that the game is
 * sent.
 */
#include "server/subjects/Balances.h"

#include <algorithm>
#include <limits>

#include "server/Subject.h"

// The game reports what it earns in a level as it earns it: the coins of cards, streaks and purses.
// What the server gives by itself is booked by its subjects.

namespace {

constexpr double fasterWateringSeconds = 24 * 60 * 60;

// The delta may be negative. The reply has the balance as it was booked, which need not be what
// the game reckons: 30 coins and a delta of -50 give 0.
messages::PlayerCurrencyResponse ChangeCoins(
    Turn& turn, const messages::PlayerCurrencyRequest& request) {
  AddCoins(turn.player, request.delta());

  messages::PlayerCurrencyResponse reply;
  reply.set_amount(turn.player.player().currency());
  return reply;
}

messages::PlayerStarsResponse ChangeStars(Turn& turn, const messages::PlayerStarsRequest& request) {
  AddStars(turn.player, request.delta());

  messages::PlayerStarsResponse reply;
  reply.set_amount(turn.player.player().stars());
  return reply;
}

messages::FreeEntriesResponse ChangeFreeEntries(
    Turn& turn, const messages::FreeEntriesRequest& request) {
  AddFreeEntries(turn.player, request.delta());

  messages::FreeEntriesResponse reply;
  reply.set_entries(turn.player.player().freeentries());
  return reply;
}

void CountBoosters(Turn& turn, const messages::BoosterCountNotification& change) {
  // A message can carry a number that names no booster. Stored, it would stay in the account
  // unseen, since PlayerRecord copies known ids only.
  if (messages::Booster_IsValid(change.boosterid()))
    AddBoosters(turn.player, change.boosterid(), change.delta());
}

// What each kind of reward does to an account. The boosters are rewards, too, by their own names.
const struct {
  const char* id;
  // Takes the whole turn and not just the account, because a reward that lasts for a time needs
  // turn.now.
  void (*book)(Turn& turn, int32_t amount);
} kinds[] = {
    {"CURRENCY", [](Turn& turn, int32_t amount) { AddCoins(turn.player, amount); }},
    {"STARS", [](Turn& turn, int32_t amount) { AddStars(turn.player, amount); }},
    {"ENTRIES", [](Turn& turn, int32_t amount) { AddFreeEntries(turn.player, amount); }},
    {"DOUBLE_CREDITS",
        [](Turn& turn, int32_t amount) {
          // Counts the levels still to be doubled. PayForLevel takes one off at each entry.
          records::Level& level = *turn.player.mutable_level();
          level.set_doubledleft(AddTo(level.doubledleft(), amount));
        }},
    {"FASTER_WATERING",
        [](Turn& turn, int32_t) {
          // The amount plays no part, and the day counts from now: a second reward after 10 hours
          // makes it end 34 hours after the first, not 48.
          turn.player.mutable_watering()->set_fasteruntil(turn.now + fasterWateringSeconds);
        }},
};

}  // namespace

// Adds in 64 bits, since the sum of two 32-bit numbers may overflow before it can be limited. 5
// and -8 give 0; the largest balance and 1 give the largest balance again.
int32_t AddTo(int32_t balance, int32_t delta) {
  return static_cast<int32_t>(
      std::clamp<int64_t>(int64_t{balance} + delta, 0, std::numeric_limits<int32_t>::max()));
}

void AddCoins(records::Account& player, int32_t delta) {
  player.mutable_player()->set_currency(AddTo(player.player().currency(), delta));
}

void AddStars(records::Account& player, int32_t delta) {
  player.mutable_player()->set_stars(AddTo(player.player().stars(), delta));
}

void AddFreeEntries(records::Account& player, int32_t delta) {
  player.mutable_player()->set_freeentries(AddTo(player.player().freeentries(), delta));
}

void AddBoosters(records::Account& player, messages::Booster id, int32_t delta) {
  auto& boosters = *player.mutable_player()->mutable_playerboosters();
  auto owned = std::ranges::find(boosters, id, &messages::BoosterCnt::boosterid);
  if (owned == boosters.end()) {
    boosters.Add()->set_boosterid(id);
    // Add may move the list's storage, so the iterator from the search can't be used any more. The
    // new entry is the last one.
    owned = boosters.end() - 1;
  }
  owned->set_cnt(AddTo(owned->cnt(), delta));
}

// Having exactly the price is enough and leaves 0. The check comes first, so a price can't push
// the balance below that.
bool Pay(records::Account& player, int price) {
  if (player.player().currency() < price) return false;
  player.mutable_player()->set_currency(player.player().currency() - price);
  return true;
}

void Rename(records::Account& player, const std::string& name) {
  constexpr size_t longestName = 1200;  // 256 letters of four bytes, and the name of a face
  // The size is in bytes: 256 letters take up to 1024, which leaves 176 for the face.
  if (name.size() <= longestName) player.mutable_player()->set_name(name);
}

std::vector<std::string> RewardIds() {
  std::vector<std::string> ids;
  for (const auto& kind : kinds) ids.push_back(kind.id);
  // ARRAYSIZE is the highest booster number plus one, so the loop reaches the last booster as
  // well.
  for (int id = 0; id < messages::Booster_ARRAYSIZE; ++id)
    ids.push_back(messages::Booster_Name(static_cast<messages::Booster>(id)));
  return ids;
}

bool IsReward(const std::string& id) {
  const std::vector<std::string> ids = RewardIds();
  return std::ranges::find(ids, id) != ids.end();
}

void Book(Turn& turn, const Rewards& rewards) {
  for (const records::Reward& reward : rewards) {
    messages::Booster booster;
    // An id is tried as a booster and then in the table. One that is found in neither books
    // nothing and raises no error.
    if (messages::Booster_Parse(reward.id(), &booster))
      AddBoosters(turn.player, booster, reward.amount());
    for (const auto& kind : kinds)
      if (kind.id == reward.id()) kind.book(turn, reward.amount());
  }
}

std::string RewardTypes(const Rewards& rewards) {
  std::string types;
  for (const records::Reward& reward : rewards) types += (types.empty() ? "" : "@") + reward.id();
  return types;
}

std::string RewardAmounts(const Rewards& rewards) {
  std::string amounts;
  for (const records::Reward& reward : rewards)
    amounts += (amounts.empty() ? "" : "@") + std::to_string(reward.amount());
  return amounts;
}

messages::PlayerMessage PlayerRecord(const records::Account& player) {
  messages::PlayerMessage record = player.player();
  // Only the copy is emptied and filled again, in the order of the ids. A booster that the account
  // has no entry for keeps the count 0.
  record.clear_playerboosters();
  for (int id = 0; id < messages::Booster_ARRAYSIZE; ++id) {
    messages::BoosterCnt& booster = *record.add_playerboosters();
    booster.set_boosterid(static_cast<messages::Booster>(id));
    for (const messages::BoosterCnt& owned : player.player().playerboosters())
      if (owned.boosterid() == id) booster.set_cnt(owned.cnt());
  }
  return record;
}

const Subject subjects::balances = {
    .answers = {To(ChangeCoins), To(ChangeStars), To(ChangeFreeEntries), To(CountBoosters)}};
