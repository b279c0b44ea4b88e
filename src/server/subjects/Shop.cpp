#include "server/subjects/Shop.h"

#include <algorithm>
#include <cstdlib>

#include "protocol/TestStoreKey.h"
#include "server/GameContent.h"
#include "server/RandomKey.h"
#include "server/Subject.h"
#include "server/subjects/Offers.h"
#include "server/subjects/Wheel.h"

// How something is bought: the game registers the payment, lets the store take the money, and hands
// on the store's receipt. Only then it gets what it has paid for, each transaction once. Both
// messages are notifications, answered by pushes.

namespace {

// What the keys of a pack begin with; "" when the shop doesn't have it.
std::string SlotOf(const Turn& turn, const std::string& name) {
  constexpr int slots = 21;
  for (int slot = 0; slot < slots && !name.empty(); ++slot) {
    const std::string key = "shopItem." + std::to_string(slot) + ".";
    if (turn.content.model.GetString(key + "name") == name) return key;
  }
  return "";
}

const std::string wheelName = "wheel";  // of a paid spin: "wheel7_2" is the second one

int WheelSpin(const std::string& name) {  // 0 when it is none
  const size_t number = name.find('_');
  return name.starts_with(wheelName) && number != name.npos ? std::atoi(name.c_str() + number + 1)
                                                            : 0;
}

std::optional<Pack> FindPack(const Turn& turn, const std::string& name) {
  if (WheelSpin(name) > 0) return Pack{.itemId = turn.content.settings.wheel().itemid()};
  const auto pack = FindShopPack(turn, name);
  return pack ? pack : FindOfferPack(turn, name);
}

void RegisterPayment(Turn& turn, const messages::InitPaymentRequest& request) {
  messages::InitPaymentResponse reply;
  reply.set_itemid(request.itemid());
  // Both names come from the game: otherwise the cheapest product would buy the dearest pack.
  const auto pack = FindPack(turn, request.name());
  reply.set_result(pack && pack->itemId == request.itemid() && !IsSoldOut(turn, request.name()));
  if (!reply.result()) {
    reply.set_reason("The shop doesn't sell " + request.name() + " as " + request.itemid());
    return turn.Push(reply);
  }

  auto& registered = *turn.player.mutable_shop()->mutable_registered();
  constexpr int mostOpen = 50;  // of them, many were cancelled
  if (registered.size() >= mostOpen) registered.erase(registered.begin());
  records::Shop::Payment& payment = *registered.Add();
  payment.set_txid(RandomKey(128));
  payment.set_itemid(request.itemid());
  payment.set_name(request.name());

  reply.set_txid(payment.txid());
  turn.Push(reply);
}

void Deliver(Turn& turn, const std::string& name, const Pack& pack) {
  const int spin = WheelSpin(name);
  Book(turn, spin > 0 ? TakePaidSpin(turn, spin) : pack.rewards);
  Book(turn, BonusOf(turn, name));
  MarkBought(turn, name);
}

void VerifyReceipt(Turn& turn, const messages::VerifyReceiptRequest& request) {
  messages::VerifyReceiptResponse reply;
  reply.set_itemid(request.itemid());
  const auto answer = [&](bool result, const std::string& reason) {
    reply.set_result(result);
    reply.set_reason(reason);
    turn.Push(reply);
  };

  const auto purchase = turn.testStore ? turn.testStore->Read(request.receipt()) : std::nullopt;
  if (!purchase || purchase->productId != request.itemid() ||
      purchase->transactionId != request.transactionid())
    return answer(false, "This isn't the store's receipt for this purchase");

  auto& transaction = turn.Shared<records::Transaction>("transaction " + purchase->transactionId);
  if (transaction.player() == turn.player.player().id()) {
    reply.set_verificationresult(messages::ALREADY_CLAIMED);
    return answer(true, "");
  }

  auto& registered = *turn.player.mutable_shop()->mutable_registered();
  const auto payment =
      std::ranges::find(registered, purchase->payload, &records::Shop::Payment::txid);
  if (payment == registered.end() || payment->itemid() != purchase->productId)
    return answer(false, "This payment wasn't registered");

  // Silence lets the game ask again after its next login: the pack may be back by then.
  const auto pack = FindPack(turn, payment->name());
  if (!pack) return;

  Deliver(turn, payment->name(), *pack);
  registered.erase(payment);
  transaction.set_player(turn.player.player().id());
  turn.player.mutable_shop()->set_ispayer(true);
  turn.Push(PlayerRecord(turn.player), Keep::Not);
  answer(true, "");
}

void TellWhoPays(Turn& turn, messages::InitResponse& progress) {
  progress.set_ispayer(turn.player.shop().ispayer());
}

}  // namespace

std::optional<Pack> FindShopPack(const Turn& turn, const std::string& name) {
  const rules::Settings& model = turn.content.model;
  const std::string slot = SlotOf(turn, name);
  if (slot.empty()) return std::nullopt;

  Pack pack = {.itemId = model.GetString(slot + "itemId")};
  for (const std::string& id : RewardIds()) {
    const int amount = model.GetInt(slot + id);
    if (amount <= 0) continue;
    pack.rewards.Add()->set_id(id);
    pack.rewards.rbegin()->set_amount(amount);
  }
  return pack;
}

std::string BonusIdOf(const Turn& turn, const std::string& shopPack) {
  return turn.content.model.GetString(SlotOf(turn, shopPack) + "bonusOffer");
}

const Subject subjects::shop = {
    .answers = {To(RegisterPayment), To(VerifyReceipt)}, .tellAtStart = TellWhoPays};
