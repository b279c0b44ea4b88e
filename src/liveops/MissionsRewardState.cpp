#include "liveops/MissionsRewardState.h"

#include "engine/Image.h"
#include "engine/Log.h"
#include "liveops/MissionsManager.h"
#include "liveops/VisualMissionConfig.h"
#include "liveops/VisualMissionStatsState.h"
#include "player/CurrencyManager.h"
#include "player/RewardSlot.h"
#include "sound/AudioManager.h"

DESCRIBE(MissionsRewardStateConnector, slots, icon, ribbon, ribbonFrame)
DESCRIBE(MissionsRewardState, Collect)
DESCRIBE(VisualMissionsRewardState)

constexpr double secondsBetweenMissionRewards = 0.2;

void MissionsRewardStateConnector::Init(const MissionsRewardStateParam& won) {
  const auto& rewards = won.finishedMission.rewards;
  for (size_t i = 0; i < slots.size(); ++i) {
    const bool isUsed = i < rewards.size();
    slots[i]->Owner().SetActive(isUsed);
    if (isUsed) slots[i]->InitSlot(rewards[i]);
  }
  if (!won.story) return;
  icon->Owner().SetActive(bool(won.story->rewardIcon));
  if (won.story->rewardIcon) icon->SetPicture(won.story->rewardIcon);
  if (won.story->ribbonShape) ribbon->SetPicture(won.story->ribbonShape);
  if (won.story->ribbonFrameShape) ribbonFrame->SetPicture(won.story->ribbonFrameShape);
  ribbon->color = won.story->ribbonColor;
  ribbonFrame->color = won.story->ribbonFrameColor;
}

void MissionsRewardState::Fill(MissionsRewardStateConnector& ui) {
  buttonClicked = false;
  ui.Init(*startParam);
}

void MissionsRewardState::Collect() {
  if (std::exchange(buttonClicked, true)) return;
  startParam->present.reset();
  Manager::Get<AudioManager>()->PlaySound("mains_daily_rew_reward");
  CollectCO();
}

Routine MissionsRewardState::CollectCO() {
  for (const Ref<RewardSlot>& slot : connector()->slots) {
    if (!slot->Owner().IsActive()) continue;
    slot->Collect();
    co_await Seconds(secondsBetweenMissionRewards);
  }
  Leave(Do([this] {
    TheScreens().Close(*this);
    Manager::Get<MissionsManager>()->StartCurrentMission();
    Manager::Get<MissionsManager>()->TryOpenMissionStat(true);
  }));
}

StartParameterPtr MissionsRewardState::Sample() {
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  auto won = std::make_shared<MissionsRewardStateParam>();
  for (const auto& [id, amount] : {std::pair{"ENTRIES", 1}, {"WILD_CARD", 1}, {"UNDO", 2}}) {
    won->finishedMission.rewards.push_back({amount, currency.GetDailyDealReward(id)});
  }
  return won;
}

StartParameterPtr VisualMissionsRewardState::Sample() {
  const auto won =
      std::static_pointer_cast<MissionsRewardStateParam>(MissionsRewardState::Sample());
  const StartParameterPtr stats =
      TheScreens().GetStateInstance<VisualMissionStatsState>()->Sample();
  won->story = std::static_pointer_cast<MissionsStatStateParam>(stats)->story;
  return won;
}
