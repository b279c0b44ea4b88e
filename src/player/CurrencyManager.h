#pragma once

#include "framework/Manager.h"

class StarsPanel;

// Screens that show the player's coins.
class ICurrencyDisplayer {
 public:
  virtual ~ICurrencyDisplayer() = default;
  virtual void AnimateDisplayer(int coins, bool showValue) = 0;  // that many come or go
  virtual void SetDisplayer(int coins) = 0;                      // that many there are
};

// The player's coins and stars. The balance changes at once; the open screens count up or down to
// it when they are told to.
class CurrencyManager : public Manager {
  COMPONENT(CurrencyManager, Manager)

 public:
  void Init() override { starsAdded = 0; }
  bool HaveEnoughCurrency(int price) const { return coinsAmount >= price; }
  void SetCurrency(int coins);   // the server's word, shown at once
  void AddCurrency(int change);  // and saves it; never below 0

  void ShowStars();  // in the garden: those that flew there have arrived

  // On every open screen that shows coins. The first one may also show the change itself.
  void AnimateCounter(int change, bool showValue = true);

  int coinsAmount = 0;
  int starsAmount = 0;
  int starsAdded = 0;          // since they were shown last
  Ref<StarsPanel> starsPanel;  // the garden's, while there is one

 private:
  void ChangeBalance(int coins);  // and logs it
};
