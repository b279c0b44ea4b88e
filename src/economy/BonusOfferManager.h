#pragma once

#include "framework/Manager.h"

// Extras for what is bought in the shop, for a while. There are none yet.
class BonusOfferManager : public Manager {
  COMPONENT(BonusOfferManager, Manager)

 public:
  void Init() override {}

  bool isBonusAvaliable = false;
};
