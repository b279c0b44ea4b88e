/*
 * Gives boosters and free entries to the player, either through the saving calls or for amounts
 * that are booked already, and skips amounts of 0 or below.
 */
#include "mechanics/PlayerRewards.h"

#include "game/MinigameManager.h"
#include "mechanics/BoosterManager.h"
#include "player/PlayerDataManager.h"

DESCRIBE(BoosterInventoryReward)
DESCRIBE(EntriesReward)
DESCRIBE(DoubleCoinsReward)
DESCRIBE(ShortWateringReward)
DESCRIBE(StarsReward)
DESCRIBE(EmptyReward)

void BoosterInventoryReward::ClaimReward(int amount, bool) {
  if (amount > 0) Manager::Get<BoosterManager>()->AddBoosterAndSave(id, amount);
}
void BoosterInventoryReward::ClaimRewardLocaly(int amount, bool) {
  if (amount > 0) Manager::Get<BoosterManager>()->AddBoosterLocally(id, amount);
}

void EntriesReward::ClaimReward(int amount, bool) {
  if (amount > 0) Manager::Get<PlayerDataManager>()->SaveFreeEntries(amount);
}
void EntriesReward::ClaimRewardLocaly(int amount, bool) {
  if (amount <= 0) return;
  // The level's own count rises by the full amount, while 0 goes to the save below, so that
  // entries already booked are not added twice.
  TheLevel().freeEntries += amount;
  // The server knows whether another try of a lost level has taken one meanwhile.
  Manager::Get<PlayerDataManager>()->SaveFreeEntries(0);
}
