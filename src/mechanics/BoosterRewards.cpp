/*
 * Turns a claimed booster reward into its effect on the level: an undo at the current booster's
 * price, or enabling cards for scissors or shovel. Amounts of zero or less do nothing.
 */
#include "mechanics/BoosterRewards.h"

#include "game/MinigameManager.h"
#include "mechanics/Booster.h"
#include "mechanics/BoosterManager.h"

DESCRIBE(UndoCardReward)
DESCRIBE(ScissorsReward)
DESCRIBE(ShovelReward)

void UndoCardReward::ClaimReward(int amount, bool) {
  if (amount <= 0) return;
  const BoosterManager& boosters = *Manager::Get<BoosterManager>();
  TheLevel().Undo(boosters.GetPrice(*boosters.currentBooster));
}

void ScissorsReward::ClaimReward(int amount, bool) {
  if (amount > 0) Manager::Get<BoosterManager>()->EnableCardsForScissors();
}

void ShovelReward::ClaimReward(int amount, bool) {
  if (amount > 0) Manager::Get<BoosterManager>()->EnableCardsForShovel();
}
