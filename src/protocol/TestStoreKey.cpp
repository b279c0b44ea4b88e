/*
 * Makes and checks receipts signed with an Ed25519 key. Receipt() writes the purchase as JSON
 * text, signs exactly that text and packs both into an inner JSON string. Read() unpacks them,
 * signs the text again and compares, so both sides need the same key file.
 */
#include "protocol/TestStoreKey.h"

#include <openssl/evp.h>

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "protocol/HexDigits.h"

namespace {

using Json = nlohmann::json;

struct FreeDigest {
  void operator()(EVP_MD_CTX* digest) const { EVP_MD_CTX_free(digest); }
};

// What the signature is for.
std::string Describe(const StorePurchase& purchase) {
  return Json{{"productId", purchase.productId}, {"transactionId", purchase.transactionId},
      {"payload", purchase.payload}}
      .dump();
}

}  // namespace

TestStoreKey TestStoreKey::Load(const std::filesystem::path& file) {
  return TestStoreKey(LoadPrivateKey(file,
      [] { return PrivateKey(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"), EVP_PKEY_free); }));
}

std::string TestStoreKey::Sign(const std::string& text) const {
  const std::unique_ptr<EVP_MD_CTX, FreeDigest> digest(EVP_MD_CTX_new());
  // An Ed25519 signature has 64 bytes. `length` goes in as the room and comes back as the size
  // used.
  unsigned char signature[64];
  size_t length = sizeof signature;
  const auto* bytes = reinterpret_cast<const unsigned char*>(text.data());
  // No digest is named because Ed25519 does its own hashing; it also takes the whole text in one
  // call.
  if (EVP_DigestSignInit(digest.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
      EVP_DigestSign(digest.get(), signature, &length, bytes, text.size()) != 1)
    throw std::runtime_error("The test store's key can't sign");
  return HexDigits({signature, length});
}

std::string TestStoreKey::Receipt(const StorePurchase& purchase) const {
  const std::string text = Describe(purchase);
  return Json{{"Store", "GooglePlay"}, {"TransactionID", purchase.transactionId},
      {"Payload", Json{{"purchase", text}, {"signature", Sign(text)}}.dump()}}
      .dump();
}

std::optional<StorePurchase> TestStoreKey::Read(const std::string& receipt) const {
  try {
    // Parsed twice, as "Payload" is a string that holds JSON itself.
    const Json payload = Json::parse(Json::parse(receipt).at("Payload").get<std::string>());
    const auto text = payload.at("purchase").get<std::string>();
    // This kind of key signs the same text always alike.
    if (payload.at("signature").get<std::string>() != Sign(text)) return std::nullopt;

    // The ids are taken from the signed text, not from the outer "TransactionID", which the
    // signature doesn't cover.
    const Json purchase = Json::parse(text);
    return StorePurchase{
        purchase.at("productId"), purchase.at("transactionId"), purchase.at("payload")};
  } catch (const Json::exception&) {
    // Broken JSON, a missing key and a wrong type all end here. A failure in Sign() is another
    // exception and passes through.
    return std::nullopt;
  }
}
