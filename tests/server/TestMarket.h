/*
 * Sets up a server with a small shop and plays the purchase steps against it. A test calls
 * Register for a transaction id, Pay to turn that id into a signed receipt, and Verify to hand the
 * receipt in. The steps are separate, so that a test can repeat, mix up or leave out any of them.
 */
#pragma once

#include "protocol/TestStoreKey.h"
#include "server/TestServer.h"

// A shop with a cheap and a dear pack, and a store that gives out receipts.
struct Market {
  Market() {
    std::ofstream(server.folder.path / "content/model/shop.json") << R"({
      "shopItem.0.name": "cup", "shopItem.0.itemId": "coins.small", "shopItem.0.CURRENCY": 5000,
      "shopItem.20.name": "party", "shopItem.20.itemId": "pack.large", "shopItem.20.CURRENCY": 32000,
      "shopItem.20.WILD_CARD": 10 })";
    std::ofstream(server.folder.path / "content/server.json")
        << R"({"newPlayer": {"player": {"currency": 1000}}, "shop": {"acceptsTestStore": true},
               "wheel": {"itemId": "spin", "modelId": 7, "paid":
                 [{"color": "JACKPOT", "rewards": [{"id": "CURRENCY", "amount": 100000}]}]}})";
    std::ofstream(server.folder.path / "content/model/other.json")
        << R"({"wheelJackpotProgressPrc": 50})";
    // The member was started with the small world before this body ran, so only a new start picks
    // up the files above.
    server.Start();
  }

  // What the store is told to remember, "" when the server refuses.
  std::string Register(
      TestPlayer& player, const std::string& name, const std::string& itemId,
      const std::function<void()>& meanwhile = [] {}) {
    player.pushes.clear();
    messages::InitPaymentRequest payment;
    payment.set_name(name);
    payment.set_itemid(itemId);
    // Runs `meanwhile` once the message is sent but before the network settles. As Tell forgets
    // the last push, a refusal can't return an earlier id.
    player.Tell(payment, meanwhile);
    return player.LastPush<messages::InitPaymentResponse>().txid();
  }

  std::string Pay(const std::string& txId, const std::string& itemId, const std::string& id) {
    // The payload carries the id from Register, which ties the receipt to that one purchase.
    return TestStoreKey::Load(server.folder.path / "data/testStore.pem")
        .Receipt({.productId = itemId, .transactionId = id, .payload = txId});
  }

  messages::VerifyReceiptResponse Verify(
      TestPlayer& player, const std::string& receipt, const std::string& itemId,
      const std::string& id, const std::function<void()>& meanwhile = [] {}) {
    messages::VerifyReceiptRequest request;
    request.set_itemid(itemId);
    request.set_transactionid(id);
    request.set_receipt(receipt);
    player.Tell(request, meanwhile);
    return player.LastPush<messages::VerifyReceiptResponse>();
  }

  TestServer server;
};
