#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "economy/Store.h"
#include "framework/Manager.h"
#include "protocol/MessageTypes.h"

class GameEvent;

// Sells for real money. A purchase takes these steps; once it is paid it goes on with the next one
// after whatever broke it off:
//
//   Buy                  the pack's name is stored; the server registers the payment
//   OnPaymentRegistered  the store takes the money
//   ProcessPurchase      the store hands over its receipt; the server checks it and books the pack
//   OnPaymentVeryfied    the purchase is confirmed with the store, and the caller told
class RemoteValidationIAPManager : public Manager, public IStoreListener {
  COMPONENT(RemoteValidationIAPManager, Manager)

 public:
  void Init() override;
  bool IsInitialized() const { return isInitialized; }  // the store is open

  // So long a buyer waits to be asked for his money. Then he may try again, and isn't asked later.
  static constexpr double secondsToAnswer = 15;

  // One of the callbacks runs when it has ended; none when nobody answers. `coins` is what the pack
  // brings, for the server's statistics.
  void Buy(const std::string& productId, const std::string& packName, int coins, Action onSuccess,
      Callback<const std::string&> onFailure);

  // With its currency, as the shop shows it. "" while the store is closed and for what it lacks.
  std::string GetPrice(const std::string& productId) const;
  Price GetPlainPrice(const std::string& productId) const;  // 0 likewise

  void ConsumeAllProducts();  // for developers: unfinished purchases end without a delivery

  void OnInitialized() override;
  void ProcessPurchase(const StoreDelivery& purchase) override;
  void OnPurchaseFailed(const std::string& productId, const std::string& reason) override;

 private:
  struct PurchaseCallbacks {
    Action onSuccess;
    Callback<const std::string&> onFailure;
    int coinsToAdd = 0;
    double askedAt = 0;  // by App::Clock
    bool isRegistered = false;
  };

  void Validate() const override;

  const IAPProductInfo* GetProductInfo(const std::string& iap) const;
  const StoreProduct* FindProduct(const std::string& productId) const;
  void OnPaymentRegistered(const messages::InitPaymentResponse& answer);
  void OnPaymentVeryfied(const messages::VerifyReceiptResponse& answer);
  void OnPurchase(const StoreProduct& product);
  void OnLogin(const messages::LoginResponse&);
  void Fail(const std::string& productId, const std::string& reason);

  void LoadPending();
  void SetPending(const std::string& productId, const std::string& packName);
  void RemovePending(const std::string& productId);
  void SavePending() const;

  std::vector<IAPProductInfo> androidAdditionalData;  // all that is sold
  Ref<GameEvent> purchaseEvent;  // the server has booked something: who shows it looks again
  IStore* store = nullptr;
  bool isInitialized = false;

  std::map<std::string, std::string> productIdToPackName;      // what is being bought; stored
  std::map<std::string, PurchaseCallbacks> purchaseCallbacks;  // by product, as the following
  std::map<std::string, std::shared_ptr<const messages::VerifyReceiptRequest>> unverified;
};
