/*
 * Shows how a competition has ended and hands over what the place has won. LeagueEndStateParam
 * carries all that the screen needs: the config picks the layout, the title is the stem of the
 * translation keys, and the wrappers are what is shown. The present holds the same prizes until
 * Claim passes it to the reward icons. GoOn goes along as the callback, tells the manager that the
 * prizes are collected, and closes the screen.
 */
#include "liveops/LeagueEndState.h"

#include "engine/Text.h"
#include "liveops/LeagueConfig.h"
#include "liveops/LeaguesManager.h"
#include "model/TranslationsManager.h"
#include "player/CurrencyManager.h"
#include "player/RewardRow.h"

DESCRIBE(
    LeagueEndConnector, creditsPanel, titleText, descriptionText2, clamButtonText, rewardsIcons)
DESCRIBE(LeagueEndState, Claim)

void LeagueEndConnector::Init(const LeagueEndStateParam& end) {
  // Without prizes the player gets the text for losers, even if he ended early, and the button
  // says ok in place of claiming.
  const bool hasWon = !end.wrappers.empty();
  const bool isOutOfLevels = end.hasFinishedLeagueBeforeTime && end.config->finishesWithContent;
  const char* description = !hasWon         ? ".no.reward.description"
                            : isOutOfLevels ? ".reward.description.finished.queue"
                                            : ".reward.description";
  titleText->SetText(Translate(end.leagueTitle + ".reward.title"));
  descriptionText2->SetText(
      FillIn(Translate(end.leagueTitle + description), {std::to_string(end.rank)}));
  clamButtonText->SetText(Translate(hasWon ? "league.claim.reward.button" : "ok"));
  rewardsIcons->Show(end.wrappers);
}

std::string LeagueEndState::GetPathToTemplate() const {
  // The path may be asked for before a parameter is there, so the base class answers then.
  if (!startParam || !startParam->config) return UILayoutState::GetPathToTemplate();
  return "screens/" + startParam->config->GetLeagueRewardScreen(!startParam->wrappers.empty());
}

void LeagueEndState::Fill(LeagueEndConnector& ui) { ui.Init(*startParam); }

void LeagueEndState::Claim() {
  connector()->rewardsIcons->Collect(startParam->present, Do(&LeagueEndState::GoOn));
}

void LeagueEndState::GoOn() {
  TheLeagues().OnRewardsCollected();
  Close();
}

StartParameterPtr LeagueEndState::Sample() {
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  auto end = std::make_shared<LeagueEndStateParam>(UIStateCanvas::OverlayCanvas, true);
  end->leagueTitle = "springCup";
  end->config = TheLeagues().GetLeagueConfig(end->leagueTitle);
  end->wrappers = {{3000, currency.GetDailyDealReward("CURRENCY")},
      {3, currency.GetDailyDealReward("WILD_CARD")}};
  // Has to follow the wrappers, since the present is made from them.
  end->present = currency.KeepBack(end->wrappers);
  end->rank = 2;
  return end;
}
