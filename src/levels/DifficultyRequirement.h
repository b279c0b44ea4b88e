#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Content.h"

struct BotInfo;

// A question about a game of the bot. From several of them content builds the difficulties of a
// seed, and the ends of a level that a player should rather not meet.
class DifficultyRequirement : public Object {
 public:
  static const Type type;
  using Self = DifficultyRequirement;
  using Super = Object;
  const Type& GetType() const override { return type; }

  virtual bool Check(const BotInfo& info) const = 0;
};

// In all of these both ends of a range count.
class DifficultyRequirementBoardCards : public DifficultyRequirement {  // left on the board
  COMPONENT(DifficultyRequirementBoardCards, DifficultyRequirement)
  bool Check(const BotInfo& info) const override;
  int minCards = 0;
  float maxCards = 0;
};

class DifficultyRequirementTalonCards : public DifficultyRequirement {  // left in the talon
  COMPONENT(DifficultyRequirementTalonCards, DifficultyRequirement)
  bool Check(const BotInfo& info) const override;
  int minCards = 0;
  float maxCards = 0;
};

class DifficultyRequirementWeedSpawns : public DifficultyRequirement {
  COMPONENT(DifficultyRequirementWeedSpawns, DifficultyRequirement)
  bool Check(const BotInfo& info) const override;
  int minSpawns = 0;
  float maxSpawns = 0;
};

// So many cuts would have won the game.
class DifficultyRequirementWinByScissors : public DifficultyRequirement {
  COMPONENT(DifficultyRequirementWinByScissors, DifficultyRequirement)
  bool Check(const BotInfo& info) const override;
  int minAmount = 0;
  float maxAmount = 0;
};

// Digging at each open card would have won it, with so many shovels.
class DifficultyRequirementWinByShovel : public DifficultyRequirement {
  COMPONENT(DifficultyRequirementWinByShovel, DifficultyRequirement)
  bool Check(const BotInfo& info) const override;
  int minAmount = 0;
  float maxAmount = 0;
};

class DifficultyRequirementWinByBooster : public DifficultyRequirement {  // one or the other
  COMPONENT(DifficultyRequirementWinByBooster, DifficultyRequirement)
  bool Check(const BotInfo& info) const override;
  int minBoosters = 0;
  float maxBoosters = 0;
};

class DifficultyRequirementRewardCount : public DifficultyRequirement {
  COMPONENT(DifficultyRequirementRewardCount, DifficultyRequirement)
  bool Check(const BotInfo& info) const override;
  int minRewards = 0;
  float maxRewards = 0;
};

class DifficultyRequirementRewardType : public DifficultyRequirement {
  COMPONENT(DifficultyRequirementRewardType, DifficultyRequirement)
  bool Check(const BotInfo& info) const override;
  std::vector<std::string> rewardIds;
  bool checkAll = false;  // else one of them is enough
};

// A reward was among the last moves.
class DifficultyRequirementTalonCountOnLastReward : public DifficultyRequirement {
  COMPONENT(DifficultyRequirementTalonCountOnLastReward, DifficultyRequirement)
  bool Check(const BotInfo& info) const override;
  int cardsLeftWhenBoosterRecieved = 0;
};

// The talon was never turned so often in a row.
class DifficultyRequirementTalonSequence : public DifficultyRequirement {
  COMPONENT(DifficultyRequirementTalonSequence, DifficultyRequirement)
  bool Check(const BotInfo& info) const override;
  int length = 0;
};

// After at most so many turns of the talon came the first board card.
class DifficultyRequirementTalonStartSequence : public DifficultyRequirement {
  COMPONENT(DifficultyRequirementTalonStartSequence, DifficultyRequirement)
  bool Check(const BotInfo& info) const override;
  int length = 0;
};

// Streaks, which are the board cards between two of the talon: so many had such a length, and none
// was as long as the disqualifying one.
class DifficultyRequirementStreaks : public DifficultyRequirement {
  COMPONENT(DifficultyRequirementStreaks, DifficultyRequirement)
  bool Check(const BotInfo& info) const override;
  int minAmount = 0, maxAmount = 0;
  int minLength = 0, maxLength = 0;
  int disqualifyinglength = 100;
};

// Ends that the talon is not steered away from any more.
class TalonLoseManiputalionConfig : public Asset {
  COMPONENT(TalonLoseManiputalionConfig, Asset)

 public:
  bool CheckIfMetAnySituation(const BotInfo& info) const;

  std::vector<std::unique_ptr<DifficultyRequirement>> loseSituations;
};
