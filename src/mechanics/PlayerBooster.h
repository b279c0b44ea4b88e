#pragma once

#include "mechanics/Booster.h"

// The button of a booster that is chosen first, and then used.
class PlayerBooster : public Booster {
  COMPONENT(PlayerBooster, Booster)

 public:
  void Init() override;
  void UseBoost() override;

 private:
  void Validate() const override;
};
