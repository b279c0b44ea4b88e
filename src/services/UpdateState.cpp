#include "services/UpdateState.h"

#include "engine/App.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "engine/WebPage.h"
#include "framework/PositionVariables.h"
#include "library/AmountText.h"
#include "mechanics/CurrencyReward.h"
#include "model/ModelManager.h"
#include "model/SettingModule.h"
#include "player/CurrencyManager.h"
#include "player/ModelToRewardsConverter.h"

DESCRIBE(UpdateStateConnector)
DESCRIBE(UpdateRewardConnector, rewardImage, rewardText, coinsSpawnPosition)
DESCRIBE(UpdateState, rewardTemplateResource, Accept)

void UpdateRewardConnector::ShowRewards(const std::vector<RewardWrapper>& rewards) {
  rewardImage->Owner().SetActive(!rewards.empty());
  rewardText->Owner().SetActive(!rewards.empty());
  if (rewards.empty()) return;
  rewardImage->SetPicture(rewards.front().reward->sprite);
  rewardText->SetText(AmountText(rewards.front().amount));
  coinsSpawnPosition->value = rewardImage->Owner().WorldPosition();
}

StartParameterPtr UpdateState::Sample() {
  auto update = std::make_shared<UpdateStateParameter>();
  update->type = UpdateWindowType::UPDATE_REWARDS;
  update->rewards = "CURRENCY@UNDO";
  update->amounts = "500@2";
  return update;
}

std::string UpdateState::GetPathToTemplate() const {
  const bool isReward = startParam && startParam->type == UpdateWindowType::UPDATE_REWARDS;
  return isReward ? rewardTemplateResource : uiTemplateResource;
}

void UpdateState::Fill(UpdateStateConnector& ui) {
  rewards = ModelToRewardsConverter::GetWrappersFromData(startParam->amounts, startParam->rewards)
                .value_or(std::vector<RewardWrapper>());
  ui.ShowRewards(rewards);
}

void UpdateState::Accept() {
  if (startParam->type == UpdateWindowType::GAME_UPDATE) {
    OpenWebPage(ModelManager::GetModule<SettingModule>()->GetLinkToStore());
    return App::Current().Quit();
  }
  // The server has booked them already.
  startParam->present.reset();
  for (const auto& [amount, reward] : rewards) {
    if (reward->GetType().Is(CurrencyStreakReward::type)) {
      Manager::Get<CurrencyManager>()->coinsAmount += amount;
    }
    auto* owned = dynamic_cast<InventoryReward*>(reward.Get());
    if (owned) owned->ClaimRewardLocaly(amount, false);
  }
  Close();
}
