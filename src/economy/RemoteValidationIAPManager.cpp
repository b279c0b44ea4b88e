/*
 * Sells products of the store and lets the server check each payment before the caller hears of
 * success. Buy notes the callbacks and the pack's name and asks the server to register the
 * payment; its answer starts the purchase in the store. The store delivers a receipt to
 * ProcessPurchase, which sends it to the server, and OnPaymentVeryfied ends the purchase either
 * way. The maps are keyed by the store's product id. Only the pack names are kept in the
 * preferences; callbacks and unverified receipts live in memory.
 */
#include "economy/RemoteValidationIAPManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "framework/GameEvent.h"
#include "model/TranslationsManager.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "player/SolitaireEventsSender.h"
#include "protocol/Messages.h"
#include "services/AppsFlyerManager.h"
#include "services/HelpshiftManager.h"

DESCRIBE(RemoteValidationIAPManager, androidAdditionalData, purchaseEvent)

static constexpr const char* INITIALIZED_PACKS_KEY = "initializedPack";

// ---- The start

void RemoteValidationIAPManager::Validate() const {
  // The handler of PlayerMessage raises this event without checking it.
  if (!purchaseEvent) throw std::runtime_error("Purchase event in not assigned");
  for (const IAPProductInfo& info : androidAdditionalData) {
    // The model id goes to the server with each payment request.
    if (info._model_id == 0) {
      throw std::runtime_error(
          info.product_id + " has model id == 0 so the product it will not work");
    }
  }
}

void RemoteValidationIAPManager::Init() {
  // The names and the listeners are ready before the store gets this object, so that a purchase
  // left from an earlier run finds its pack name when it is delivered.
  LoadPending();
  NetworkManager::Hear<messages::InitPaymentResponse>(
      Do(&RemoteValidationIAPManager::OnPaymentRegistered));
  NetworkManager::Hear<messages::VerifyReceiptResponse>(
      Do(&RemoteValidationIAPManager::OnPaymentVeryfied));
  NetworkManager::Hear<messages::LoginResponse>(Do(&RemoteValidationIAPManager::OnLogin));
  // PlayerDataManager hears it earlier, and knows what the player has now.
  NetworkManager::Hear<messages::PlayerMessage>(
      Do([this](const messages::PlayerMessage&) { purchaseEvent->Raise(); }));

  store = Get<IStore>();
  // Without a store, isInitialized stays false, and the methods that check it first do not touch
  // the null pointer.
  if (store) store->Initialize(androidAdditionalData, *this);
}

void RemoteValidationIAPManager::OnInitialized() {
  // Offers wait for this flag before they are listed, and Buy refuses to start without it.
  isInitialized = true;
  Log("IAPManager: OnInitialized ended");
}

// ---- Prices

const IAPProductInfo* RemoteValidationIAPManager::GetProductInfo(const std::string& iap) const {
  // An exact match wins over a partial one, wherever it stands in the list.
  const auto exact = std::ranges::find(androidAdditionalData, iap, &IAPProductInfo::product_id);
  if (exact != androidAdditionalData.end()) return &*exact;

  // Catalogues may leave the beginning of a product's id away.
  const auto similar = std::ranges::find_if(androidAdditionalData,
      [&](const IAPProductInfo& info) { return info.product_id.find(iap) != std::string::npos; });
  // An empty id is contained in every product's id, so it would match the first one without this
  // check.
  return !iap.empty() && similar != androidAdditionalData.end() ? &*similar : nullptr;
}

const StoreProduct* RemoteValidationIAPManager::FindProduct(const std::string& productId) const {
  const IAPProductInfo* info = GetProductInfo(productId);
  // The order matters: isInitialized is tested before the store is used, as there may be none.
  const StoreProduct* product = isInitialized && info ? store->Find(info->product_id) : nullptr;
  if (!product) LogError("There is no product with ID: " + productId);
  return product;
}

std::string RemoteValidationIAPManager::GetPrice(const std::string& productId) const {
  const StoreProduct* product = FindProduct(productId);
  if (!product) return "";
  const auto& codes = Get<TranslationsManager>()->currenciesCodesToShow();
  const bool showsCode = std::ranges::count(codes, product->isoCurrencyCode) > 0;
  // For currencies on the list, the code follows the number directly, as in "4.99PLN". The others
  // use the text that the store supplies.
  return showsCode ? product->price.Shown() + product->isoCurrencyCode
                   : product->localizedPriceString;
}

Price RemoteValidationIAPManager::GetPlainPrice(const std::string& productId) const {
  const StoreProduct* product = FindProduct(productId);
  // A product that is not found costs zero here, so a caller cannot tell it from a price of zero.
  return product ? product->price : Price();
}

// ---- A purchase

void RemoteValidationIAPManager::Buy(const std::string& productId, const std::string& packName,
    int coins, Action onSuccess, Callback<const std::string&> onFailure) {
  Log("Started payment " + packName);
  if (!isInitialized) return onFailure("RemoteValidationIAPManager: System not ready");
  const StoreProduct* product = FindProduct(productId);
  if (!product) return onFailure("There is no product with ID: " + productId);

  // The store's id is the key, not the one passed in, which may lack its beginning: the later
  // answers are looked up by the full id.
  SetPending(product->id, packName);
  // Buying the same product again before the first purchase has ended replaces its callbacks.
  purchaseCallbacks[product->id] = {
      std::move(onSuccess), std::move(onFailure), coins, App::Current().Clock()};

  messages::InitPaymentRequest request;
  request.set_itemid(product->id);
  request.set_store(messages::GOOGLE_PLAY);
  request.set_currency(product->isoCurrencyCode);
  // The server gets whole hundredths: 4.99 is sent as 499.
  request.set_price(product->price.Hundredths());
  request.set_modelid(GetProductInfo(productId)->_model_id);
  request.set_name(packName);
  Get<NetworkManager>()->SendInitPayment(request);
}

void RemoteValidationIAPManager::OnPaymentRegistered(const messages::InitPaymentResponse& answer) {
  if (!answer.result()) return Fail(answer.itemid(), answer.reason());
  // The server may say it twice when the line breaks. Who pays twice would get it once.
  const auto buyer = purchaseCallbacks.find(answer.itemid());
  if (buyer == purchaseCallbacks.end() || std::exchange(buyer->second.isRegistered, true)) return;
  // By now the window accepts taps again, as its timer runs equally long. A late answer must not
  // start a payment that the player no longer expects.
  if (App::Current().Clock() > buyer->second.askedAt + secondsToAnswer)
    return OnPurchaseFailed(answer.itemid(), "TimeOut");
  Log("RemoteValidationIAPManager: Payment registered");
  store->InitiatePurchase(answer.itemid(), answer.txid());
}

void RemoteValidationIAPManager::OnPurchaseFailed(
    const std::string& productId, const std::string& reason) {
  Log(fmt::format("IAPManager: OnPurchaseFailed: FAIL. Product: '{}', PurchaseFailureReason: {}",
      productId, reason));
  // A second tap may fail while what the first one has paid is on its way.
  if (!store->HasUnfinishedPurchase(productId)) RemovePending(productId);
  Fail(productId, reason);
}

void RemoteValidationIAPManager::Fail(const std::string& productId, const std::string& reason) {
  // The entry is taken out before the call, so each purchase is answered at most once, and the
  // callback may start a new one for the same product. An unknown id does nothing.
  const auto callbacks = purchaseCallbacks.extract(productId);
  if (callbacks) callbacks.mapped().onFailure(reason);
}

// ---- It is paid

void RemoteValidationIAPManager::ProcessPurchase(const StoreDelivery& purchase) {
  // With exceptions turned off, broken JSON gives a value that is no object, so it ends at the
  // warning below like an unknown store.
  const auto receipt = nlohmann::json::parse(purchase.receipt, nullptr, false);
  const std::string signedBy = receipt.is_object() ? receipt.value("Store", "") : "";
  if (signedBy != "GooglePlay" && signedBy != "AppleAppStore") {
    return LogWarning("The receipt for " + purchase.productId + " is of no known store");
  }
  // An invalid receipt is not sent to the server. Its name is dropped and the purchase is
  // confirmed to the store, so it does not stay open there.
  if (!store->IsReceiptValid(purchase.receipt)) {
    LogWarning("IAPManager: Invalid receipt, not unlocking content!");
    RemovePending(purchase.productId);
    return store->ConfirmPurchase(purchase.productId);
  }

  // Without a name this device has forgotten what was bought; the server knows it by the payment.
  const auto name = productIdToPackName.find(purchase.productId);
  auto request = std::make_shared<messages::VerifyReceiptRequest>();
  request->set_itemid(purchase.productId);
  request->set_store(signedBy == "GooglePlay" ? messages::GOOGLE_PLAY : messages::APPLE_APP_STORE);
  request->set_transactionid(purchase.transactionId);
  request->set_receipt(purchase.receipt);
  if (const auto* product = store->Find(purchase.productId)) {
    request->set_currency(product->isoCurrencyCode);
  }
  if (name != productIdToPackName.end()) request->set_name(name->second);

  // The request is kept before it is sent, so that OnLogin can send it again until an answer has
  // come.
  unverified[purchase.productId] = request;
  Get<NetworkManager>()->VerifyReceipt(*request);  // while nobody is logged in, OnLogin does it
}

// The server may have died before it heard of them.
void RemoteValidationIAPManager::OnLogin(const messages::LoginResponse&) {
  for (const auto& [productId, request] : unverified)
    Get<NetworkManager>()->VerifyReceipt(*request);
}

void RemoteValidationIAPManager::OnPaymentVeryfied(const messages::VerifyReceiptResponse& answer) {
  Log(fmt::format("Payment was a {}. Reason: {}. Item bought: {}",
      answer.result() ? "True" : "False", answer.reason(), answer.itemid()));
  const StoreProduct* product = FindProduct(answer.itemid());
  // Erasing the request also shows whether this is the first answer: a second one finds nothing
  // and stops here, before anything is granted again.
  if (!product || !unverified.erase(product->id)) return;  // the server may say it twice

  if (answer.result()) {
    OnPurchase(*product);
  } else {
    // A refused payment is confirmed as well, so that it does not stay unfinished in the store.
    store->ConfirmPurchase(product->id);
    Fail(product->id, answer.reason());
  }
  // The name is removed only after the purchase has been dealt with. If the game ends earlier, the
  // name is still stored for the next start.
  RemovePending(product->id);
}

void RemoteValidationIAPManager::OnPurchase(const StoreProduct& product) {
  // After a restart nobody is waiting. The purchase is still confirmed and reported as a payment,
  // but there is no caller to tell and no statistic to send.
  const auto callbacks = purchaseCallbacks.extract(product.id);
  const auto tellCaller = [&] {
    if (!callbacks) return;
    callbacks.mapped().onSuccess();
    Get<SolitaireEventsSender>()->SendPurchaseStat(
        product.id, Get<CurrencyManager>()->coinsAmount, callbacks.mapped().coinsToAdd);
  };
  // What can be bought again is free for that before the caller hears of it.
  const bool isConsumable = product.type == ProductType::Consumable;
  if (!isConsumable) tellCaller();
  store->ConfirmPurchase(product.id);
  if (isConsumable) tellCaller();
  Get<HelpshiftManager>()->isPayer = true;
  Get<AppsFlyerManager>()->OnIAP(product.price.ToText(), product.isoCurrencyCode);
}

void RemoteValidationIAPManager::ConsumeAllProducts() {
  for (const IAPProductInfo& info : androidAdditionalData) {
    // Only purchases that are still open in the store are confirmed; without a ready store,
    // nothing happens.
    if (!isInitialized || !store->HasUnfinishedPurchase(info.product_id)) continue;
    store->ConfirmPurchase(info.product_id);
    Log("IAPManager: Product consumed: " + info.product_id);
  }
}

// ---- What is being bought, over restarts

void RemoteValidationIAPManager::LoadPending() {
  const std::string stored = App::Current().preferences().GetString(INITIALIZED_PACKS_KEY);
  if (stored.empty()) return;
  try {
    FromJson(stored, INITIALIZED_PACKS_KEY, productIdToPackName);
  } catch (const std::exception& error) {
    LogWarning(error.what());
    // A text that cannot be read may have filled part of the map, so it starts empty instead.
    productIdToPackName.clear();
  }
  for (const auto& [id, name] : productIdToPackName) Log("pending payment: " + id + " " + name);
}

void RemoteValidationIAPManager::SetPending(
    const std::string& productId, const std::string& packName) {
  productIdToPackName[productId] = packName;
  SavePending();
}

void RemoteValidationIAPManager::RemovePending(const std::string& productId) {
  // The preferences are written only if there was something to remove.
  if (productIdToPackName.erase(productId)) SavePending();
}

void RemoteValidationIAPManager::SavePending() const {
  Preferences& stored = App::Current().preferences();
  const bool isEmpty = productIdToPackName.empty();
  // An empty map is stored as an empty text, which LoadPending takes as nothing pending.
  stored.SetString(INITIALIZED_PACKS_KEY, isEmpty ? "" : ToJson(productIdToPackName));
  stored.Save();
}
