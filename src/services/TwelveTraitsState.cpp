/*
 * Fills two windows with the amount from their start parameters: one leads to the survey's page,
 * the other pays for it.
 */
#include "services/TwelveTraitsState.h"

#include "engine/Text.h"
#include "engine/WebPage.h"
#include "library/AmountText.h"
#include "player/CurrencyManager.h"
#include "screens/StateMachineManager.h"

DESCRIBE(TwelveTraitsStateConnector, rewardCount)
DESCRIBE(TwelveTraitsState, OpenSurvey)
DESCRIBE(TwelveTraitsRewardStateConnector, moneyText)
DESCRIBE(TwelveTraitsRewardState, Claim)

void TwelveTraitsState::Fill(TwelveTraitsStateConnector& ui) {
  ui.rewardCount->SetText(AmountText(startParam->coinsAmount));
}

void TwelveTraitsState::OpenSurvey() {
  // Closing and opening the page wait in the callback that Leave is given.
  Leave(Do([this] {
    TheScreens().Close(*this);
    constexpr bool tellsWhoPlays = true;
    OpenWebPage(startParam->url, tellsWhoPlays);
  }));
}

void TwelveTraitsRewardState::Fill(TwelveTraitsRewardStateConnector& ui) {
  ui.moneyText->SetText(AmountText(startParam->coinsAmount));
}

void TwelveTraitsRewardState::Claim() {
  // The present is let go first, so it is no longer held back when ReceiveCoins gets the same
  // amount.
  startParam->present.reset();
  Manager::Get<CurrencyManager>()->ReceiveCoins(
      startParam->coinsAmount, connector()->moneyText->Owner());
  Close();
}
