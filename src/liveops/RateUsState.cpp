/*
 * Takes the player's answer to the rating question and tells GameplayManager whether it was good.
 * Both answers pass through Answer, which closes the screen before it acts. Going away without one
 * counts as not good.
 */
#include "liveops/RateUsState.h"

#include "engine/WebPage.h"
#include "model/ModelManager.h"
#include "model/SettingModule.h"
#include "player/GameplayManager.h"
#include "screens/LayoutSounds.h"
#include "screens/StateMachineManager.h"
#include "services/HelpshiftManager.h"

DESCRIBE(RateUsState, PositiveRate, NegativeRate, CloseUnanswered)

// Only who puts it away hears it go.
void RateUsState::Answer(Action then) {
  connector()->Get<LayoutSounds>().hide.clear();
  Leave(Do([this, then] {
    // The action is captured by copy, since this may run after Answer has returned.
    TheScreens().Close(*this);
    then();
  }));
}

void RateUsState::PositiveRate() {
  Answer(Do([] {
    OpenWebPage(ModelManager::GetModule<SettingModule>()->GetLinkToStore());
    Manager::Get<GameplayManager>()->OnPressedGoodRateButton();
  }));
}

void RateUsState::NegativeRate() {
  Answer(Do([] {
    Manager::Get<HelpshiftManager>()->SendEmail();
    Manager::Get<GameplayManager>()->OnNotPressedGoodRateButton();
  }));
}

void RateUsState::CloseUnanswered() {
  // Once an answer is on its way out, the system button must not report a second one.
  if (IsLeaving()) return;
  Manager::Get<GameplayManager>()->OnNotPressedGoodRateButton();
  Close();
}
