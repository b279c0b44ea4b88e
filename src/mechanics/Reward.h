#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Content.h"
#include "engine/Picture.h"

class BoardCard;

// What a streak, a booster, a level or an offer gives. Each kind knows how to hand itself over, and
// changes nothing for an amount of 0 or below.
//
// Rewards are assets: whoever refers to one shares it, with what it remembers while a level is
// played.
class Reward : public Asset {
  COMPONENT(Reward, Asset)

 public:
  // With `isRevertable`, undoing the player's move takes it back.
  virtual void ClaimReward(int amount, bool isRevertable) = 0;

  virtual bool CanBeClaimed() const { return true; }  // now

  // Whether it still changes the table when ClaimReward has returned: cards fly, wind blows. Such a
  // reward ends StreakManager::isRewardRunning by itself.
  virtual bool TakesTime() const { return false; }

  // Coins that a streak pays with it: they count for the level, and undo takes them back.
  virtual int CoinsPaid(int amount) const { return 0; }

  std::string id;                                     // "CURRENCY"; of a booster, the booster's own
  std::string rewardNameKey, rewardOfferpackNameKey;  // of its name, also in offers
  Ref<Picture> sprite;                                // on buttons and panels
  Ref<Picture> streakRewardSprite;                    // at the end of a streak
  bool hasImpactOnWinrate = false;                    // the deal is told of it
};

// What the player keeps after the level.
class InventoryReward : public Reward {
  COMPONENT(InventoryReward, Reward)

 public:
  // The server knows of it already.
  virtual void ClaimRewardLocaly(int amount, bool isRevertable) = 0;
};

// What belongs to the move that completes a streak: the move is told at once, the reward follows
// when the bar has shown it.
class StreakReward : public Reward {
  COMPONENT(StreakReward, Reward)

 public:
  virtual void AddMove(int amount, bool isRevertable) = 0;

  // Cards that are ready, and come to the talon when the reward is handed over.
  virtual std::vector<Ref<BoardCard>> PreparedCards() const = 0;
  void DropPreparedCards();  // the move was undone before; the next ones get their faces
};

struct RewardWrapper {
  RECORD(RewardWrapper)

  int amount = 0;
  Ref<Reward> reward;
};

// What the server has booked before the player collects it. As long as somebody keeps it, he is
// shown what he has without it: see CurrencyManager.
using Present = std::shared_ptr<const std::vector<RewardWrapper>>;

// The same by its id.
struct RewardData {
  int amount = 0;
  std::string id;

  RewardWrapper ToWrapper() const;  // throws for an id that no streak reward has
};
