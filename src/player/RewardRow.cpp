/*
 * Fills reward slots, hands over the present and lets the slots fly in turn. Show decides which
 * slots take part; Collect and FlyCO work on that list.
 */
#include "player/RewardRow.h"

#include "player/CurrencyManager.h"
#include "player/RewardSlot.h"
#include "sound/AudioManager.h"

DESCRIBE(RewardRow)

void RewardRow::Show(const std::vector<RewardWrapper>& rewards) {
  constexpr bool inactiveToo = true;
  shown.clear();
  for (const Ref<RewardSlot>& slot : Owner().FindAllBelow<RewardSlot>(inactiveToo)) {
    // With three slots and two rewards the third slot is hidden; rewards beyond the last slot
    // aren't shown.
    const bool isUsed = shown.size() < rewards.size();
    slot->Owner().SetActive(isUsed);
    if (!isUsed) continue;
    slot->InitSlot(rewards[shown.size()]);
    shown.push_back(slot);
  }
}

void RewardRow::Collect(Present& present, Action done) {
  // Show doesn't reset this, so a row collects only once.
  if (std::exchange(isCollected, true)) return;
  Manager::Get<AudioManager>()->PlaySound("mains_daily_rew_reward");
  for (const Ref<RewardSlot>& slot : shown) slot->AimCoins();
  Manager::Get<CurrencyManager>()->HandOver(present);
  FlyCO(std::move(done));
}

Routine RewardRow::FlyCO(Action done) {
  constexpr double secondsBetweenRewards = 0.2;
  for (const Ref<RewardSlot>& slot : shown) {
    slot->Fly();
    co_await Seconds(secondsBetweenRewards);
  }
  // Runs 0.2 s after the last start: with three rewards, about 0.6 s after the first.
  done();
}
