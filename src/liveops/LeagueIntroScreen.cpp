/*
 * Invites the player to a competition whose config gives the layout and, by its Id, the text keys.
 * GoOn, which the system button calls too, then closes the screen or leads to the choice of name
 * and picture.
 */
#include "liveops/LeagueIntroScreen.h"

#include "engine/Text.h"
#include "liveops/LeagueConfig.h"
#include "liveops/LeaguesManager.h"
#include "model/TranslationsManager.h"
#include "screens/StateMachineManager.h"

DESCRIBE(LeagueIntroScreenConnector, titleText, descriptionText2)
DESCRIBE(LeagueIntroScreen, GoOn)

std::string LeagueIntroScreen::GetPathToTemplate() const {
  return startParam && startParam->config ? "screens/" + startParam->config->introLayoutName
                                          : UILayoutState::GetPathToTemplate();
}

void LeagueIntroScreen::Fill(LeagueIntroScreenConnector& ui) {
  const std::string& id = startParam->config->Id;
  ui.titleText->SetText(Translate(id + ".info.title"));
  ui.descriptionText2->SetText(Translate(id + ".info.description2"));
}

void LeagueIntroScreen::GoOn() {
  // As long as the stored flag isn't set, each invitation leads to PlayerAvatarState instead of
  // just closing.
  if (TheLeagues().WasNameSet()) return Close();
  LeaveFor("PlayerAvatarState");
}

StartParameterPtr LeagueIntroScreen::Sample() {
  auto intro = std::make_shared<LeagueIntroScreenParam>(UIStateCanvas::OverlayCanvas, true);
  intro->config = TheLeagues().GetLeagueConfig("springCup");
  return intro;
}
