#pragma once

#include <string>
#include <vector>

#include "economy/Price.h"
#include "engine/Describe.h"

enum class ProductType { Consumable, NonConsumable, Subscription };
NAMES(ProductType, Consumable, NonConsumable, Subscription)

// What the game declares to the store.
struct IAPProductInfo {
  RECORD(IAPProductInfo)

  std::string product_id;
  ProductType product_type = ProductType::Consumable;
  int _model_id = 0;  // the server's number for it
};

// What the store knows of it.
struct StoreProduct {
  std::string id;
  ProductType type = ProductType::Consumable;
  Price price;
  std::string isoCurrencyCode;                       // "EUR"
  std::string localizedTitle, localizedPriceString;  // "Picnic", "€4.99"
};

// Somebody has paid. The store hands such a purchase over again at each start, until it is
// confirmed.
struct StoreDelivery {
  std::string productId, transactionId;
  std::string receipt;  // a JSON object; its "Store" says who has signed it
};

class IStoreListener {
 public:
  virtual ~IStoreListener() = default;
  virtual void OnInitialized() = 0;  // prices are known; unfinished purchases follow
  virtual void ProcessPurchase(const StoreDelivery& purchase) = 0;
  virtual void OnPurchaseFailed(const std::string& productId, const std::string& reason) = 0;
};

// A store that takes money, as the game sees it.
class IStore {
 public:
  virtual ~IStore() = default;
  virtual void Initialize(
      const std::vector<IAPProductInfo>& products, IStoreListener& listener) = 0;
  virtual const StoreProduct* Find(const std::string& productId) const = 0;  // null: not sold
  // The payload comes back within the receipt.
  virtual void InitiatePurchase(const std::string& productId, const std::string& payload) = 0;
  virtual bool IsReceiptValid(const std::string& receipt) const = 0;
  virtual bool HasUnfinishedPurchase(const std::string& productId) const = 0;
  virtual void ConfirmPurchase(const std::string& productId) = 0;
};
