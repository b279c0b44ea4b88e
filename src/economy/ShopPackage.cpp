/*
 * Builds the list of packs for the shop out of the catalogue model. GetAllPackages walks the
 * slots, GetPackage turns one into a ShopPackage, and packs without a name, coins or a picture are
 * dropped before the rest is sorted.
 */
#include "economy/ShopPackage.h"

#include <algorithm>
#include <tuple>

#include "engine/App.h"
#include "engine/Log.h"
#include "model/IAPModel.h"
#include "model/ModelManager.h"
#include "player/CurrencyManager.h"

Ref<Template> FindPackHeader(const std::string& name) {
  Content& content = App::State<Content>();
  const std::string path = "shop/headers/" + name;
  if (!name.empty() && content.Has<Template>(path)) return &content.Get<Template>(path);
  LogWarning("There is no picture " + path + " for a pack");
  return nullptr;
}

static ShopPackage GetPackage(const IAPModel& model, int slot) {
  ShopPackage package = {.id = slot,
      .scAmount = model.GetPackageRewardAmount(slot, "CURRENCY"),
      .packName = model.GetPackageName(slot),
      .iapId = model.GetPackageStoreId(slot),
      .packageTemplate = FindPackHeader(model.GetPackageSprite(slot)),
      .priority = model.GetPackagePriority(slot),
      .onlyCurrency = model.GetPackageIsCoinsOnly(slot)};
  // CURRENCY is left out here because scAmount already holds it; otherwise the coins would be
  // listed twice.
  for (const Ref<Reward>& reward : Manager::Get<CurrencyManager>()->availableRewards()) {
    const int amount = model.GetPackageRewardAmount(slot, reward->id);
    if (amount > 0 && reward->id != "CURRENCY") package.otherRewards.push_back({amount, reward});
  }
  return package;
}

std::vector<ShopPackage> GetAllPackages(ShopType shop) {
  const IAPModel& model = *ModelManager::GetModule<IAPModel>();
  std::vector<ShopPackage> packages;
  for (int slot = 0; slot <= IAPModel::allPacksAmount; ++slot) {
    const bool isShown = shop == ShopType::full || model.GetPackageIsOffer(slot);
    if (!isShown || model.GetPackageName(slot).empty()) continue;
    ShopPackage package = GetPackage(model, slot);
    if (package.scAmount > 0 && package.packageTemplate) packages.push_back(std::move(package));
  }
  // Tuples compare from the left and false comes before true, so packs with onlyCurrency go last.
  // The minus puts high priorities first: 5 and 2 become -5 and -2. Equal ones keep the order of
  // their slots.
  std::ranges::stable_sort(packages, {}, [](const ShopPackage& package) {
    return std::tuple(package.onlyCurrency, -package.priority);
  });
  return packages;
}
