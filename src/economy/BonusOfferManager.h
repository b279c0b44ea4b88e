#pragma once

#include <string>
#include <vector>

#include "framework/Manager.h"
#include "mechanics/Reward.h"

// What a running bonus offer puts on top of a pack of the shop.
struct BonusOfferItemData {
  std::string iconType;  // how the pack's badge looks: "TEXT", "ICON" or "NONE"
  std::string translationKey1, translationKey2;
  RewardWrapper currencyReward;  // coins, or nothing
  std::vector<RewardWrapper> otherRewards;
  bool showCoinsPrc = false;  // the coins as a percentage of the pack's own
};

// Extras for what is bought in the shop, for a while. There are none yet.
class BonusOfferManager : public Manager {
  COMPONENT(BonusOfferManager, Manager)

 public:
  void Init() override {}

  // Of the pack in that slot of the shop; null when it has none.
  const BonusOfferItemData* GetBonusData(int slot) const { return nullptr; }

  bool isBonusAvaliable = false;
};
