#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "protocol/PrivateKey.h"

// A purchase as the store knows it.
struct StorePurchase {
  std::string productId;
  std::string transactionId;
  std::string payload;  // what the game gave along: the server's `txId`
};

// Where there is no real store, the game has a stand-in in which nobody pays. It signs its receipts
// with this key, and the server believes no others. Both find it in the server's data folder.
//
// A receipt is what the game hands on as it is:
//
//   {"Store": "GooglePlay", "TransactionID": "…",
//    "Payload": "{\"purchase\": \"…\", \"signature\": \"…\"}"}
class TestStoreKey {
 public:
  static TestStoreKey Load(const std::filesystem::path& file);  // made when missing

  std::string Receipt(const StorePurchase& purchase) const;
  std::optional<StorePurchase> Read(const std::string& receipt) const;  // nothing when it is forged

 private:
  explicit TestStoreKey(PrivateKey key) : key(std::move(key)) {}

  std::string Sign(const std::string& text) const;  // as hexadecimal digits

  PrivateKey key;
};
