#include "hub/MainHubStateConnector.h"

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Text.h"
#include "framework/PositionVariables.h"
#include "liveops/LeaguesManager.h"
#include "model/TranslationsManager.h"
#include "player/CreditsPanel.h"
#include "player/CurrencyManager.h"
#include "player/StarsPanel.h"

DESCRIBE(MainHubStateConnector, playButton, starsPanel, levelNumText, animatorVariable,
    playButtonTranformVariable, playButtonPosition, waterinCoinsTargetPosition, SetCoinsPositions)

void MainHubStateConnector::Init() {
  animatorVariable->value = Get<Animator>();
  playButtonTranformVariable->value = playButton->Owner();
  SetLevelProgressText();

  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  creditsPanelInstance().SetCurrency(currency.coinsAmount);
  starsPanel->InitPanel(currency.starsAmount, currency.starsAdded);
  currency.starsPanel = starsPanel;
}

void MainHubStateConnector::SetLevelProgressText() {
  const int number = Manager::Get<LeaguesManager>()->GetLevelProgress();
  TranslationsManager::LocalizeTextHolder(levelNumText, "hub.level", "", {std::to_string(number)});
}

void MainHubStateConnector::SetCoinsPositions() {
  waterinCoinsTargetPosition->value = creditsPanelInstance().coinsTarget->WorldPosition();
  playButtonPosition->value = playButton->Owner().WorldPosition();
  starsPanel->SetPosition();
}
