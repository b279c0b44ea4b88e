/*
 * Reports to the startup funnel when the screen is filled and again when the player clicks. The
 * click then closes the screen and has the gameplay manager note it as shown.
 */
#include "services/RODOState.h"

#include "player/GameplayManager.h"
#include "player/SolitaireEventsSender.h"
#include "screens/StateMachineManager.h"

DESCRIBE(RODOState, Play)

void RODOState::Fill(UIConnector&) {
  Manager::Get<SolitaireEventsSender>()->SendStartupFunnelEvent(
      StartupFunnelActionType::WAS_RODO_SHOWN);
}

void RODOState::Play() {
  Manager::Get<SolitaireEventsSender>()->SendStartupFunnelEvent(
      StartupFunnelActionType::WAS_RODO_CLICKED);
  TheScreens().Close(*this);
  Manager::Get<GameplayManager>()->SetRodoShown();
}
