#include "mechanics/Reward.h"

#include "mechanics/StreakManager.h"

DESCRIBE(Reward, id, rewardNameKey, rewardOfferpackNameKey, sprite, streakRewardSprite,
    hasImpactOnWinrate)
DESCRIBE(InventoryReward)
DESCRIBE(StreakReward)
DESCRIBE_RECORD(RewardWrapper, amount, reward)

RewardWrapper RewardData::ToWrapper() const {
  return {amount, Manager::Get<StreakManager>()->GetRewardFromId(id)};
}
