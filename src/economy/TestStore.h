#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>

#include "economy/Store.h"
#include "engine/Routine.h"
#include "framework/Manager.h"

class Template;
class TestStoreKey;

struct TestProduct {
  RECORD(TestProduct)

  std::string name;  // the key of its text
  Price price;
};

// Somebody has paid, and the game hasn't confirmed yet that he got it.
struct UnfinishedPurchase {
  RECORD(UnfinishedPurchase)

  std::string productId, transactionId, payload;
};

// Stands in for a store: a window asks how a purchase shall end, and nobody pays. All else is as in
// a real one. What was paid is on the disc before anybody hears of it.
class TestStore : public Manager, public IStore {
  COMPONENT(TestStore, Manager)

 public:
  TestStore();
  ~TestStore() override;
  void Init() override {}

  void Initialize(const std::vector<IAPProductInfo>& products, IStoreListener& listener) override;
  const StoreProduct* Find(const std::string& productId) const override;
  void InitiatePurchase(const std::string& productId, const std::string& payload) override;
  bool IsReceiptValid(const std::string& receipt) const override;
  bool HasUnfinishedPurchase(const std::string& productId) const override;
  void ConfirmPurchase(const std::string& productId) override;

 private:
  Routine OpenCO(IStoreListener* listener);
  bool LoadKey();
  void LoadUnfinished();
  void SaveUnfinished() const;
  void Pay(const std::string& productId, const std::string& payload);
  void Deliver(const UnfinishedPurchase& purchase);

  std::string currency;                          // "EUR"
  std::map<std::string, TestProduct> catalogue;  // by product
  Ref<Template> window;                          // a TestPurchaseWindow

  std::map<std::string, StoreProduct> products;  // those that the game has declared, too
  std::unique_ptr<TestStoreKey> key;
  std::vector<UnfinishedPurchase> unfinished;
  IStoreListener* listener = nullptr;  // once the store is open
};
