/*
 * Shows one of two windows, chosen by the type in the start parameter: a newer game, which sends
 * the player to the store, or a present for him. The type decides which template is loaded and
 * what Accept does.
 */
#include "services/UpdateState.h"

#include "engine/App.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "engine/WebPage.h"
#include "framework/PositionVariables.h"
#include "library/AmountText.h"
#include "model/ModelManager.h"
#include "model/SettingModule.h"
#include "player/CurrencyManager.h"

DESCRIBE(UpdateStateConnector)
DESCRIBE(UpdateRewardConnector, rewardImage, rewardText, coinsSpawnPosition)
DESCRIBE(UpdateState, rewardTemplateResource, Accept)

void UpdateRewardConnector::ShowRewards(const std::vector<RewardWrapper>& rewards) {
  rewardImage->Owner().SetActive(!rewards.empty());
  rewardText->Owner().SetActive(!rewards.empty());
  // Both widgets are hidden by now, and front() needs an entry.
  if (rewards.empty()) return;
  rewardImage->SetPicture(rewards.front().reward->sprite);
  rewardText->SetText(AmountText(rewards.front().amount));
  coinsSpawnPosition->value = rewardImage->Owner().WorldPosition();
}

// Of these two rewards the window shows only the first, 500, while Accept hands over the whole
// present.
StartParameterPtr UpdateState::Sample() {
  auto update = std::make_shared<UpdateStateParameter>();
  update->type = UpdateWindowType::UPDATE_REWARDS;
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  update->present = currency.KeepBack(
      {{500, currency.GetDailyDealReward("CURRENCY")}, {2, currency.GetDailyDealReward("UNDO")}});
  return update;
}

std::string UpdateState::GetPathToTemplate() const {
  // Without a start parameter the ordinary template is taken.
  const bool isReward = startParam && startParam->type == UpdateWindowType::UPDATE_REWARDS;
  return isReward ? rewardTemplateResource : uiTemplateResource;
}

void UpdateState::Fill(UpdateStateConnector& ui) {
  // The plain UpdateStateConnector ignores the call; only UpdateRewardConnector shows something.
  if (startParam->present) ui.ShowRewards(*startParam->present);
}

void UpdateState::Accept() {
  if (startParam->type == UpdateWindowType::GAME_UPDATE) {
    OpenWebPage(ModelManager::GetModule<SettingModule>()->GetLinkToStore());
    return App::Current().Quit();
  }
  // Comes before Close, because FinishState drops the present.
  Manager::Get<CurrencyManager>()->HandOver(startParam->present);
  Close();
}
