/*
 * Runs the timed offers of each player. The settings say which offers there are and what their
 * packs hold, the player's record keeps a Running with the end and the sold packs, and the offer's
 * name joins the two. At login TellOffers begins what is due and writes the normal offers into the
 * answer; a bonus waits for AnnounceBonus, and what becomes due later is pushed by
 * AnnounceNewOffers. The shop comes in through the functions at the end: it looks a pack up, asks
 * whether it is sold out, marks it as bought and adds the bonus.
 */
#include "server/subjects/Offers.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "server/GameContent.h"
#include "server/Subject.h"

// An offer begins when the player has come far enough, lasts for its time, and comes again after a
// pause. What was bought in it stays bought until then.
//
// One whose name contains "Bonus" sells nothing itself: while it lasts, packs of the shop bring
// something extra. The game takes it only when it comes alone.

namespace {

using Offer = records::OfferSettings::Offer;
using Running = records::Offers::Running;

const std::string nothing = "null";  // a pack without a price, or a place without a pack

const google::protobuf::RepeatedPtrField<Offer>& AllOffers(const Turn& turn) {
  return turn.content.settings.offers().offers();
}

bool IsBonus(const Offer& offer) { return offer.shown().name().find("Bonus") != std::string::npos; }

bool IsBought(const Running& running, const std::string& pack) {
  return std::ranges::find(running.bought(), pack) != running.bought().end();
}

// Null means that the player's record has no offer of this name yet. A new name in the settings
// therefore counts as a new offer.
const Running* FindRunning(const Turn& turn, const Offer& offer) {
  const auto& all = turn.player.offers().running();
  const auto found = std::ranges::find(all, offer.shown().name(), &Running::name);
  return found == all.end() ? nullptr : &*found;
}

bool IsOnSale(const Turn& turn, const Offer& offer) {
  const Running* running = FindRunning(turn, offer);
  // An offer without packs can't be sold out. It has to be asked first, since all_of is true of an
  // empty list and would end such an offer at once.
  const bool isSoldOut = running && !offer.packs().empty() &&
                         std::ranges::all_of(offer.packs(),
                             [&](const std::string& pack) { return IsBought(*running, pack); });
  return running && turn.now < running->endsat() && !isSoldOut;
}

// Whether it begins now.
bool BeginsNow(Turn& turn, const Offer& offer) {
  const Running* known = FindRunning(turn, offer);
  // The level counts only for the first time, after that only the clock. Begun at 1000 with 3600
  // seconds and a pause of 7200, an offer ends at 4600 and is due again from 11800.
  const bool isDue = known ? turn.now >= known->endsat() + offer.pauseseconds()
                           : turn.player.progress().levelprogress() >= offer.fromlevel();
  if (!isDue) return false;

  auto& all = *turn.player.mutable_offers()->mutable_running();
  const auto last = std::ranges::find(all, offer.shown().name(), &Running::name);
  Running& running = last == all.end() ? *all.Add() : *last;
  // The entry of the last time is used again, so its purchases have to go, or the packs would
  // still count as bought.
  running.clear_bought();
  running.set_name(offer.shown().name());
  running.set_endsat(turn.now + offer.seconds());
  return true;
}

// Needs an offer that has an entry in the player's record, as after BeginsNow or IsOnSale returned
// true: the result of FindRunning isn't checked.
messages::Offer Describe(const Turn& turn, const Offer& offer) {
  const Running& running = *FindRunning(turn, offer);
  // The message has three fixed places. With "tools" as the only pack, already bought, they become
  // "tools_bought", "null" and "null".
  const auto item = [&](int place) {
    if (place >= offer.packs_size()) return nothing;
    return offer.packs(place) + (IsBought(running, offer.packs(place)) ? "_bought" : "");
  };
  messages::Offer shown = offer.shown();
  shown.set_itemid1(item(0));
  shown.set_itemid2(item(1));
  shown.set_itemid3(item(2));
  shown.set_duration(static_cast<int32_t>(running.endsat() - turn.now));
  return shown;
}

void Announce(Turn& turn, const Offer& offer) {
  messages::NewOfferNotification news;
  *news.mutable_offer() = Describe(turn, offer);
  turn.Push(news);
  // BonusOf pays by this flag, so what the shop adds follows what the game has been told.
  if (IsBonus(offer)) turn.player.mutable_offers()->set_bonusisannounced(true);
}

// As with watering: a wrong clock makes none longer.
void EndInTime(Turn& turn, const Offer& offer) {
  for (Running& running : *turn.player.mutable_offers()->mutable_running())
    if (running.name() == offer.shown().name())
      running.set_endsat(std::min(running.endsat(), turn.now + offer.seconds()));
}

void TellOffers(Turn& turn, messages::InitResponse& progress) {
  for (const Offer& offer : AllOffers(turn)) {
    // Comes before BeginsNow, which reckons the pause from the end. At 1000, an offer of 3600
    // seconds that claims to end at 90000 is cut to 4600; one with a right end stays as it is.
    EndInTime(turn, offer);
    BeginsNow(turn, offer);
    if (IsOnSale(turn, offer) && !IsBonus(offer)) *progress.add_offers() = Describe(turn, offer);
  }
}

void AnnounceBonus(Turn& turn) {
  // The flag belongs to one run of the game. Without a bonus on sale it stays false, and an old
  // announcement pays nothing more.
  turn.player.mutable_offers()->set_bonusisannounced(false);
  for (const Offer& offer : AllOffers(turn))
    if (IsBonus(offer) && IsOnSale(turn, offer)) return Announce(turn, offer);
}

void AnnounceNewOffers(Turn& turn) {
  // BeginsNow is true only at the moment of beginning, so later calls don't announce the same
  // round again.
  for (const Offer& offer : AllOffers(turn))
    if (BeginsNow(turn, offer)) Announce(turn, offer);
}

const messages::OfferContent* FindContent(const Turn& turn, const std::string& name) {
  const auto& packs = turn.content.settings.offers().packs();
  const auto found = std::ranges::find(packs, name, &messages::OfferContent::name);
  return found == packs.end() ? nullptr : &*found;
}

// The running offer that has the pack and hasn't sold it yet.
Running* FindSeller(records::Offers& offers, const Turn& turn, const std::string& pack) {
  // Goes by what was bought, not by the end of the offer. A pack that is in two offers can be
  // bought once in each: the first purchase marks the first entry, the next one finds the second.
  for (const Offer& offer : AllOffers(turn)) {
    if (std::ranges::find(offer.packs(), pack) == offer.packs().end()) continue;
    for (Running& running : *offers.mutable_running())
      if (running.name() == offer.shown().name() && !IsBought(running, pack)) return &running;
  }
  return nullptr;
}

// "tools@7" becomes "tools". Without an "@" find returns npos, and substr keeps the whole name.
std::string WithoutOffer(const std::string& purchase) {
  return purchase.substr(0, purchase.find('@'));
}

// A field of the message for each kind of reward.
Rewards RewardsOf(const messages::OfferContent& pack) {
  Rewards rewards;
  for (const std::string& id : RewardIds()) {
    // Reward ids serve as field names, and ids without a field are passed over. A field that has
    // such a name must be a bool, which counts as 1, or an int32, as reflection reads no other
    // type with these calls.
    const auto* field = pack.GetDescriptor()->FindFieldByName(id);
    if (!field) continue;
    const auto* reflection = pack.GetReflection();
    const int amount = field->cpp_type() == field->CPPTYPE_BOOL ? reflection->GetBool(pack, field)
                                                                : reflection->GetInt32(pack, field);
    if (amount <= 0) continue;
    rewards.Add()->set_id(id);
    rewards.rbegin()->set_amount(amount);
  }
  return rewards;
}

messages::OfferPacksResponse SendPacks(
    const Turn& turn, const messages::OfferPacksRequest& request) {
  messages::OfferPacksResponse reply;
  // Unknown names are left out, so the answer can be shorter than the request.
  for (const std::string& name : request.names())
    if (const auto* pack = FindContent(turn, name)) *reply.add_offerpacks() = *pack;
  return reply;
}

messages::GetFreeOfferPAckResponse TakeFreePack(
    Turn& turn, const messages::GetFreeOfferPackRequest& request) {
  const auto pack = FindOfferPack(turn, request.name());
  // Only a pack whose store id is "null" is free. Asking IsSoldOut first and marking it afterwards
  // gives the rewards once in each round of the offer.
  if (pack && pack->itemId == nothing && !IsSoldOut(turn, request.name())) {
    Book(turn, pack->rewards);
    MarkBought(turn, request.name());
  } else {
    turn.Push(PlayerRecord(turn.player), Keep::Not);  // the game has added it, whatever we say
  }
  return {};
}

messages::BonusOfferResponse SendBonuses(const Turn& turn, const messages::BonusOfferRequest&) {
  // Starts as an object so that a list without bonuses is sent as "{}" and not as "null".
  nlohmann::ordered_json bonuses = nlohmann::ordered_json::object();
  for (const auto& bonus : turn.content.settings.offers().bonuses()) {
    bonuses[bonus.id()] = {{"rewardTypes", RewardTypes(bonus.rewards())},
        {"rewardAmounts", RewardAmounts(bonus.rewards())}, {"showCoinsPrc", bonus.showcoinsprc()},
        {"iconType", bonus.icontype()}, {"translationKey1", bonus.translationkey1()},
        {"translationKey2", bonus.translationkey2()}};
  }
  messages::BonusOfferResponse reply;
  reply.set_bonusoffers(bonuses.dump());
  return reply;
}

}  // namespace

// Doesn't ask whether the pack is still on sale; that is for IsSoldOut. So VerifyReceipt can still
// deliver a pack that was paid for in the meantime.
std::optional<Pack> FindOfferPack(const Turn& turn, const std::string& name) {
  const auto* pack = FindContent(turn, WithoutOffer(name));
  if (!pack) return std::nullopt;
  return Pack{.itemId = pack->itemid(), .rewards = RewardsOf(*pack)};
}

// False for names that no offer pack has, since RegisterPayment asks this for the shop's own
// packs, too. The copy is there because FindSeller wants offers it may change.
bool IsSoldOut(const Turn& turn, const std::string& name) {
  records::Offers offers = turn.player.offers();
  const std::string pack = WithoutOffer(name);
  return FindContent(turn, pack) && !FindSeller(offers, turn, pack);
}

// Deliver calls this for whatever was sold, so a name without a seller changes nothing.
void MarkBought(Turn& turn, const std::string& name) {
  const std::string pack = WithoutOffer(name);
  if (Running* seller = FindSeller(*turn.player.mutable_offers(), turn, pack))
    seller->add_bought(pack);
}

Rewards BonusOf(const Turn& turn, const std::string& shopPack) {
  const std::string id = BonusIdOf(turn, shopPack);
  for (const auto& bonus : turn.content.settings.offers().bonuses())
    if (turn.player.offers().bonusisannounced() && bonus.id() == id) return bonus.rewards();
  return {};
}

const Subject subjects::offers = {.answers = {To(SendPacks), To(TakeFreePack), To(SendBonuses)},
    .tellAtStart = TellOffers,
    .gameHasStarted = AnnounceBonus,
    .timeHasPassed = AnnounceNewOffers};
