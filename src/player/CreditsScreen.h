/*
 * Connects a screen to the coin panel in its layout, so that CurrencyManager can reach it as an
 * ICurrencyDisplayer. The panel takes the player's balance when the connector is set up and again
 * when the screen is unfrozen.
 */
#pragma once

#include "player/CreditsPanel.h"
#include "player/CurrencyManager.h"
#include "screens/UIConnectedState.h"

// The base of screens whose layout shows the player's coins: it is the `creditsPanel` of their
// connector.
template <class T, class Parameter = StartParameter>
class CreditsScreen : public SolitaireState<T, Parameter>, public ICurrencyDisplayer {
 public:
  // Without a connector the change is dropped; InitConnector reads the whole balance later anyway.
  void AnimateDisplayer(int coins, bool showValue) override {
    constexpr float seconds = 0.5f;
    if (const auto ui = this->connector()) {
      ui->creditsPanel->OnCurrencyChange(coins, seconds, showValue);
    }
  }
  void SetDisplayer(int coins) override {
    if (const auto ui = this->connector()) ui->creditsPanel->SetCurrency(coins);
  }
  void UnfreezeState() override {
    SolitaireState<T, Parameter>::UnfreezeState();
    this->connector()->creditsPanel->OnPurchase();
  }

 protected:
  void InitConnector() override {
    SolitaireState<T, Parameter>::InitConnector();
    this->connector()->creditsPanel->OnPurchase();
  }
};
