#include "liveops/RateUsState.h"

#include "engine/WebPage.h"
#include "model/ModelManager.h"
#include "model/SettingModule.h"
#include "player/GameplayManager.h"
#include "screens/StateMachineManager.h"
#include "services/HelpshiftManager.h"

DESCRIBE(RateUsState, PositiveRate, NegativeRate, CloseUnanswered)

void RateUsState::PositiveRate() {
  Leave(Do([this] {
    TheScreens().Close(*this);
    OpenWebPage(ModelManager::GetModule<SettingModule>()->GetLinkToStore());
    Manager::Get<GameplayManager>()->OnPressedGoodRateButton();
  }));
}

void RateUsState::NegativeRate() {
  Leave(Do([this] {
    TheScreens().Close(*this);
    Manager::Get<HelpshiftManager>()->SendEmail();
    Manager::Get<GameplayManager>()->OnNotPressedGoodRateButton();
  }));
}

void RateUsState::CloseUnanswered() {
  if (IsLeaving()) return;
  Manager::Get<GameplayManager>()->OnNotPressedGoodRateButton();
  Close();
}
