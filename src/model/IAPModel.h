#pragma once

#include <fmt/core.h>

#include "model/ModelModule.h"

// What the shop sells, in slots. One without a name is empty.
class IAPModel : public ModelModule {
 public:
  static constexpr int allPacksAmount = 20;  // the last slot; the first one is 0

  std::string GetPackageName(int slot) const { return settings->GetString(Key(slot, "name")); }
  std::string GetPackageStoreId(int slot) const { return settings->GetString(Key(slot, "itemId")); }
  std::string GetPackageSprite(int slot) const { return settings->GetString(Key(slot, "icon")); }
  std::string GetBonusOfferId(int slot) const {
    return settings->GetString(Key(slot, "bonusOffer"));
  }
  // Of coins ("CURRENCY") or any other reward.
  int GetPackageRewardAmount(int slot, std::string_view rewardId) const {
    return settings->GetInt(Key(slot, rewardId));
  }

  int GetPackagePriority(int slot) const { return settings->GetInt(Key(slot, "priority"), 1); }
  bool GetPackageIsOffer(int slot) const { return settings->GetBool(Key(slot, "inOffer")); }
  bool GetPackageIsCoinsOnly(int slot) const {
    return settings->GetBool(Key(slot, "onlyCurrency"));
  }

 private:
  static std::string Key(int slot, std::string_view field) {
    return fmt::format("shopItem.{}.{}", slot, field);
  }
};
