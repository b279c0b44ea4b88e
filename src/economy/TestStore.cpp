/*
 * Acts as a store whose purchases are decided in a window. Initialize matches the declared
 * products with the catalogue, and OpenCO waits for the key before it reports the store as open
 * and delivers what is left from earlier. A purchase goes from InitiatePurchase through the window
 * to Pay, which saves it and hands it over with a receipt; it stays in unfinished until
 * ConfirmPurchase removes it. The listener is null until the store is open, so purchases may be
 * started only after that.
 */
#include "economy/TestStore.h"

#include <fmt/format.h>

#include <algorithm>
#include <random>

#include "economy/TestPurchaseWindow.h"
#include "engine/App.h"
#include "engine/Canvas.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "model/TranslationsManager.h"
#include "net/ServerAccess.h"
#include "protocol/TestStoreKey.h"
#include "screens/CanvasManager.h"

DESCRIBE_RECORD(IAPProductInfo, product_id, product_type, _model_id)
DESCRIBE_RECORD(TestProduct, name, price)
DESCRIBE_RECORD(UnfinishedPurchase, productId, transactionId, payload)
DESCRIBE(TestStore, currency, catalogue, window)

static constexpr const char* unfinishedFile = "testStore.json";

// Four random numbers of 32 bits make 32 hex digits. The padding keeps the length: 255 becomes
// 000000ff.
static std::string NewTransactionId() {
  std::random_device random;
  return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

// Both are defined here, where TestStoreKey is complete; the header only declares it, and the
// unique_ptr needs the full type to delete it.
TestStore::TestStore() = default;
TestStore::~TestStore() = default;

// ---- The start

void TestStore::Initialize(const std::vector<IAPProductInfo>& declared, IStoreListener& listener) {
  // Products missing from the catalogue are skipped, so Find gives null for them.
  for (const IAPProductInfo& info : declared) {
    const auto known = catalogue.find(info.product_id);
    if (known == catalogue.end()) continue;
    const auto& [name, price] = known->second;
    products[info.product_id] = {.id = info.product_id,
        .type = info.product_type,
        .price = price,
        .isoCurrencyCode = currency,
        .localizedTitle = Translate(name, name),
        .localizedPriceString = FillIn(Translate("test.purchase.price", "€{0}"), {price.Shown()})};
  }
  OpenCO(&listener);
}

// The server makes the key when it first starts, and may do so a little later than the game.
Routine TestStore::OpenCO(IStoreListener* opened) {
  while (!LoadKey()) co_await RealSeconds(0.5);
  // The saved purchases are read before OnInitialized, so HasUnfinishedPurchase already knows them
  // when the listener hears of the opening. Setting the listener is what makes Find return
  // products.
  LoadUnfinished();
  listener = opened;
  listener->OnInitialized();
  const auto delivered = unfinished;  // some may be confirmed at once
  for (const UnfinishedPurchase& purchase : delivered) Deliver(purchase);
}

bool TestStore::LoadKey() {
  const auto& own = App::State<ServerAccess>().testStoreKey;
  const auto file = own.empty() ? App::Current().files.data.path / "server/testStore.pem" : own;
  if (!exists(file)) return false;
  try {
    // If loading throws, the key stays null and OpenCO tries again half a second later.
    key = std::make_unique<TestStoreKey>(TestStoreKey::Load(file));
  } catch (const std::exception&) {  // it is only half written
  }
  return bool(key);
}

void TestStore::LoadUnfinished() {
  const auto text = App::Current().files.data.Read(unfinishedFile);
  if (!text) return;
  try {
    FromJson(*text, unfinishedFile, unfinished);
  } catch (const std::exception& error) {
    LogError(error.what());
  }
}

void TestStore::SaveUnfinished() const {
  App::Current().files.data.WriteWhole(unfinishedFile, ToJson(unfinished, 2));
}

// ---- Purchases

const StoreProduct* TestStore::Find(const std::string& productId) const {
  const auto found = products.find(productId);
  return listener && found != products.end() ? &found->second : nullptr;
}

void TestStore::InitiatePurchase(const std::string& productId, const std::string& payload) {
  if (HasUnfinishedPurchase(productId)) {
    return listener->OnPurchaseFailed(productId, "ExistingPurchasePending");
  }
  SceneObject& canvas = Get<CanvasManager>()->overlayCanvas().Owner();
  const auto fail = [this, productId](const std::string& reason) {
    listener->OnPurchaseFailed(productId, reason);
  };
  // Here at() throws for an unknown product, so the caller has to check with Find first.
  window->Instantiate(&canvas).Get<TestPurchaseWindow>().Open(products.at(productId),
      Do([this, productId, payload] { Pay(productId, payload); }), Do(fail));
}

void TestStore::Pay(const std::string& productId, const std::string& payload) {
  if (HasUnfinishedPurchase(productId)) {  // paid in another window meanwhile
    return listener->OnPurchaseFailed(productId, "ExistingPurchasePending");
  }
  // The id is drawn once and saved, so a purchase delivered again at a later start keeps it. This
  // is a local copy: the references in Deliver stay valid even if ConfirmPurchase erases the entry
  // meanwhile.
  const UnfinishedPurchase purchase = {productId, NewTransactionId(), payload};
  unfinished.push_back(purchase);
  SaveUnfinished();
  Log("[TEST STORE] Paid: " + productId);
  Deliver(purchase);
}

void TestStore::Deliver(const UnfinishedPurchase& purchase) {
  const auto& [productId, transactionId, payload] = purchase;
  listener->ProcessPurchase(
      {productId, transactionId, key->Receipt({productId, transactionId, payload})});
}

bool TestStore::IsReceiptValid(const std::string& receipt) const {
  return key->Read(receipt).has_value();
}

bool TestStore::HasUnfinishedPurchase(const std::string& productId) const {
  return std::ranges::count(unfinished, productId, &UnfinishedPurchase::productId) > 0;
}

void TestStore::ConfirmPurchase(const std::string& productId) {
  // The number of erased entries decides whether the file is written, so confirming a product
  // twice changes nothing more.
  if (std::erase_if(unfinished, [&](const auto& paid) { return paid.productId == productId; })) {
    SaveUnfinished();
  }
}
