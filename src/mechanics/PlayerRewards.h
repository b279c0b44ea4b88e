#pragma once

#include "mechanics/Reward.h"

// What levels, offers, the wheel and leagues give.

class BoosterInventoryReward : public InventoryReward {  // of the booster with its id
  COMPONENT(BoosterInventoryReward, InventoryReward)

 public:
  void ClaimReward(int amount, bool isRevertable) override;
  void ClaimRewardLocaly(int amount, bool isRevertable) override;
};

class EntriesReward : public InventoryReward {  // levels that cost nothing
  COMPONENT(EntriesReward, InventoryReward)

 public:
  void ClaimReward(int amount, bool isRevertable) override;
  void ClaimRewardLocaly(int amount, bool isRevertable) override;
};

// These do nothing themselves: whoever hands them over knows them by their type.

class DoubleCoinsReward : public InventoryReward {
  COMPONENT(DoubleCoinsReward, InventoryReward)

 public:
  void ClaimReward(int, bool) override {}
  void ClaimRewardLocaly(int, bool) override {}
};

class ShortWateringReward : public InventoryReward {
  COMPONENT(ShortWateringReward, InventoryReward)

 public:
  void ClaimReward(int, bool) override {}
  void ClaimRewardLocaly(int, bool) override {}
};

class StarsReward : public Reward {
  COMPONENT(StarsReward, Reward)

 public:
  void ClaimReward(int, bool) override {}
};

class EmptyReward : public Reward {
  COMPONENT(EmptyReward, Reward)

 public:
  void ClaimReward(int, bool) override {}
};
