#pragma once

#include "mechanics/Reward.h"

class CoinsEffect;
class Vector3Variable;

// Coins that fly to their counter.
class CurrencyReward : public InventoryReward {
  COMPONENT(CurrencyReward, InventoryReward)

 public:
  void ClaimReward(int amount, bool isRevertable) override;
  void ClaimRewardLocaly(int amount, bool isRevertable) override;

  Ref<Template> effectTemplate;  // a CoinsEffect
  Ref<Vector3Variable> startposition;

 protected:
  virtual void Show(int amount) {}  // where the coins are counted
  virtual void Add(int amount) {}   // and what they change for good

 private:
  void Validate() const override;

  Ref<CoinsEffect> effectInstance;  // goes with the level's scene
};

// For the player.
class CurrencyStreakReward : public CurrencyReward {
  COMPONENT(CurrencyStreakReward, CurrencyReward)

 public:
  int CoinsPaid(int amount) const override { return amount; }

 private:
  void Show(int amount) override;
  void Add(int amount) override;
};

// For the level's purse, which is lost with the level.
class CurrencyScCardReward : public CurrencyReward {
  COMPONENT(CurrencyScCardReward, CurrencyReward)

 private:
  void Show(int amount) override;
};
