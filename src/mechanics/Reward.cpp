/*
 * Sends the prepared cards of an undone streak back to the pool, and finds the reward for an id
 * through the StreakManager.
 */
#include "mechanics/Reward.h"

#include "game/BoardCard.h"
#include "game/MemoryManager.h"
#include "mechanics/StreakManager.h"

DESCRIBE(Reward, id, rewardNameKey, rewardOfferpackNameKey, sprite, streakRewardSprite,
    hasImpactOnWinrate)
OPTIONAL(Reward, sprite, streakRewardSprite)
DESCRIBE(InventoryReward)
DESCRIBE(StreakReward)
DESCRIBE_RECORD(RewardWrapper, amount, reward)

void StreakReward::DropPreparedCards() {
  for (const Ref<BoardCard>& card : PreparedCards()) {
    // Read from the card before it returns to the pool, where it may be taken for another use.
    Manager::Get<StreakManager>()->AddInitializedCard(card->ToNewCard());
    card->Owner().SetActive(false);
    Manager::Get<MemoryManager>()->ReturnPooledCard(card->Owner());
  }
}

RewardWrapper RewardData::ToWrapper() const {
  return {amount, Manager::Get<StreakManager>()->GetRewardFromId(id)};
}
