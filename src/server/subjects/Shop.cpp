#include "server/subjects/Shop.h"

#include <algorithm>
#include <cstdlib>

#include "protocol/TestStoreKey.h"
#include "server/GameContent.h"
#include "server/RandomKey.h"
#include "server/Subject.h"
#include "server/subjects/Wheel.h"

// How something is bought: the game registers the payment, lets the store take the money, and hands
// on the store's receipt. Only then it gets what it has paid for, each transaction once. Both
// messages are notifications, answered by pushes.

namespace {

constexpr int slots = 21;

const std::string wheelName = "wheel";  // of a paid spin: "wheel7_2" is the second one

int WheelSpin(const std::string& name) {  // 0 when it is none
  const size_t number = name.find('_');
  return name.starts_with(wheelName) && number != name.npos ? std::atoi(name.c_str() + number + 1)
                                                            : 0;
}

std::string ItemIdOf(const Turn& turn, const std::string& name) {  // "": nobody sells it
  if (WheelSpin(name) > 0) return turn.content.settings.wheel().itemid();
  const auto pack = FindShopPack(turn, name);
  return pack ? pack->itemId : "";
}

void RegisterPayment(Turn& turn, const messages::InitPaymentRequest& request) {
  messages::InitPaymentResponse reply;
  reply.set_itemid(request.itemid());
  // Both names come from the game: otherwise the cheapest product would buy the dearest pack.
  reply.set_result(!request.itemid().empty() && ItemIdOf(turn, request.name()) == request.itemid());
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

void Deliver(Turn& turn, const std::string& name) {
  if (const int spin = WheelSpin(name); spin > 0) {
    Book(turn, TakePaidSpin(turn, spin));
  } else {
    Book(turn, FindShopPack(turn, name)->rewards);
  }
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
  if (ItemIdOf(turn, payment->name()).empty()) return;

  Deliver(turn, payment->name());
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
  for (int slot = 0; slot < slots; ++slot) {
    const std::string key = "shopItem." + std::to_string(slot) + ".";
    if (name.empty() || model.GetString(key + "name") != name) continue;

    Pack pack = {.itemId = model.GetString(key + "itemId")};
    for (const std::string& id : RewardIds()) {
      const int amount = model.GetInt(key + id);
      if (amount <= 0) continue;
      records::Reward& reward = *pack.rewards.Add();
      reward.set_id(id);
      reward.set_amount(amount);
    }
    return pack;
  }
  return std::nullopt;
}

const Subject subjects::shop = {
    .answers = {To(RegisterPayment), To(VerifyReceipt)}, .tellAtStart = TellWhoPays};
