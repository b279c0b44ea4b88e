#pragma once

#include "mechanics/Reward.h"

// Takes back the last move, at the price of the booster that is being used.
class UndoCardReward : public Reward {
  COMPONENT(UndoCardReward, Reward)

 public:
  void ClaimReward(int amount, bool isRevertable) override;
};

// The next tap on an open card of the board is taken by the tool.
class ScissorsReward : public Reward {
  COMPONENT(ScissorsReward, Reward)

 public:
  void ClaimReward(int amount, bool isRevertable) override;
};

class ShovelReward : public Reward {
  COMPONENT(ShovelReward, Reward)

 public:
  void ClaimReward(int amount, bool isRevertable) override;
};
