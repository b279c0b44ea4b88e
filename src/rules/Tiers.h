#pragma once

#include <functional>
#include <string>

namespace rules {

class Settings;

// What something costs or pays grows with the player's level progress, in tiers. Each tier has a
// level from which it holds and an amount. Both keys end with the tier's number.
struct TierKeys {
  const char* unlockLevel;
  const char* amount;
};

inline constexpr TierKeys entryCost = {"level.progress.to.tier.", "level.price.tier."};
inline constexpr TierKeys levelReward = {"level.progress.to.tier.", "level.reward.tier."};
inline constexpr TierKeys wateringReward = {"level.progress.to.tier.", "watering.reward.tier."};
inline constexpr TierKeys coinCardValue = {"level.progress.to.tier.", "scCard.value.tier."};
inline constexpr TierKeys extraCardsMatchProbability = {
    "booster.extra.cards.match.probability.tier.unlock.level.",
    "booster.extra.card.tier.match.probability."};
inline constexpr TierKeys extraCardsMatchAmount = {
    "booster.extra.cards.match.amount.tier.unlock.level.",
    "booster.extra.cards.tier.match.amount."};

// More tiers than any model has: a walk that comes so far would never end.
inline constexpr int tierLimit = 1000;

int UnlockLevel(const Settings& model, const TierKeys& keys, int tier);
int AmountOfTier(const Settings& model, const TierKeys& keys, int tier);

// The amount of the highest tier that the progress has reached.
int GetAmountAtTier(const Settings& model, const TierKeys& keys, int progress);

// The same for tiers from anywhere. They are read from 0 upwards and end where an unlock level is
// lower than the one before. Where no level ends them (all are 0), the highest tier with an amount
// counts.
int GetAmountAtTier(int progress, const std::function<int(int tier)>& levelAtTier,
    const std::function<int(int tier)>& amountAtTier);

}  // namespace rules
