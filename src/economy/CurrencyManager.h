#pragma once

#include <vector>

#include "framework/Manager.h"

// Screens that show the player's coins.
class ICurrencyDisplayer {
 public:
  virtual ~ICurrencyDisplayer() = default;
  virtual void AnimateDisplayer(int coins, bool showValue) = 0;
  virtual void SetDisplayer(int coins) = 0;
};

// The player's coins and stars.
class CurrencyManager : public Manager {
  COMPONENT(CurrencyManager, Manager)

 public:
  void Init() override;
  bool HaveEnoughCurrency(int price) const { return coinsAmount >= price; }
  void AddCurrency(int coins);     // or takes them; never below 0
  void AnimateCounter(int coins);  // that many come or go, on every screen that shows them

  int coinsAmount = 0;
  int starsAmount = 0;
  int starsAdded = 0;  // by the last won level
};
