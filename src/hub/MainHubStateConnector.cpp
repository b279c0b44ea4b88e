#include "hub/MainHubStateConnector.h"

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "framework/PositionVariables.h"
#include "liveops/LeaguesManager.h"
#include "model/TranslationsManager.h"
#include "player/CreditsPanel.h"
#include "player/CurrencyManager.h"
#include "player/StarsPanel.h"

DESCRIBE(MainHubStateConnector, usualPlayButton, leaguePlayButton, starsPanel, levelNumText,
    levelLeagueNumText, animatorVariable, playButtonTranformVariable, playButtonPosition,
    waterinCoinsTargetPosition, SetCoinsPositions, SetLevelProgressText)

void MainHubStateConnector::Init() {
  animatorVariable->value = Get<Animator>();
  SetLevelProgressText();

  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  creditsPanelInstance().SetCurrency(currency.coinsAmount);
  starsPanel->InitPanel(currency.starsAmount, currency.starsAdded);
  currency.starsPanel = starsPanel;
}

void MainHubStateConnector::SetLevelProgressText() {
  const LeaguesManager& leagues = *Manager::Get<LeaguesManager>();
  const bool isInLeague = leagues.IsPlayerInLeague();
  playButton = isInLeague ? leaguePlayButton : usualPlayButton;
  playButtonTranformVariable->value = playButton->Owner();
  usualPlayButton->Owner().SetActive(!isInLeague);
  leaguePlayButton->Owner().SetActive(isInLeague);
  TranslationsManager::LocalizeTextHolder(isInLeague ? levelLeagueNumText : levelNumText,
      "hub.level", "", {std::to_string(leagues.GetLevelProgress())});
}

void MainHubStateConnector::SetCoinsPositions() {
  waterinCoinsTargetPosition->value = creditsPanelInstance().coinsTarget->WorldPosition();
  playButtonPosition->value = playButton->Get<Widget>().WorldCenter();
  starsPanel->SetPosition();
}
