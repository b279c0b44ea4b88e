/*
 * Shows what a finished mission brings, in the colours of its story if there is one, and leads on
 * to the next mission. Fill hands the start parameter to the connector, Collect has the reward row
 * pay out the present, and GoOn follows when that row calls back. The Sample methods put together
 * a parameter by hand, so the screen can be filled without a finished mission.
 */
#include "liveops/MissionsRewardState.h"

#include "engine/Image.h"
#include "liveops/MissionsManager.h"
#include "liveops/VisualMissionConfig.h"
#include "liveops/VisualMissionStatsState.h"
#include "player/CurrencyManager.h"
#include "player/RewardRow.h"
#include "screens/StateMachineManager.h"

DESCRIBE(MissionsRewardStateConnector, slots, icon, ribbon, ribbonFrame)
DESCRIBE(MissionsRewardState, Collect)
DESCRIBE(VisualMissionsRewardState)

void MissionsRewardStateConnector::Init(const MissionsRewardStateParam& won) {
  slots->Show(won.finishedMission.rewards);
  // Without a story the icon and the ribbon stay as the layout has them.
  if (!won.story) return;
  // A story without a reward icon hides the icon. A missing ribbon shape only leaves the present
  // picture, and the colours are set in either case.
  icon->Owner().SetActive(bool(won.story->rewardIcon));
  if (won.story->rewardIcon) icon->SetPicture(won.story->rewardIcon);
  if (won.story->ribbonShape) ribbon->SetPicture(won.story->ribbonShape);
  if (won.story->ribbonFrameShape) ribbonFrame->SetPicture(won.story->ribbonFrameShape);
  ribbon->color = won.story->ribbonColor;
  ribbonFrame->color = won.story->ribbonFrameColor;
}

void MissionsRewardState::Fill(MissionsRewardStateConnector& ui) { ui.Init(*startParam); }

void MissionsRewardState::Collect() {
  connector()->slots->Collect(startParam->present, Do(&MissionsRewardState::GoOn));
}

void MissionsRewardState::GoOn() {
  // The order counts: this screen closes, the next mission starts, and only after that is its stat
  // screen tried.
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
  // Made from the full list of rewards, so it has to come after the loop.
  won->present = currency.KeepBack(won->finishedMission.rewards);
  return won;
}

StartParameterPtr VisualMissionsRewardState::Sample() {
  const auto won =
      std::static_pointer_cast<MissionsRewardStateParam>(MissionsRewardState::Sample());
  const StartParameterPtr stats =
      TheScreens().GetStateInstance<VisualMissionStatsState>()->Sample();
  // Only the story is taken from the other sample. The static cast checks nothing, so that sample
  // must stay a MissionsStatStateParam.
  won->story = std::static_pointer_cast<MissionsStatStateParam>(stats)->story;
  return won;
}
