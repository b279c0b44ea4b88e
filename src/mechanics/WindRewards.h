#pragma once

#include <string>
#include <vector>

#include "mechanics/Reward.h"

class BoardCardItem;
class TweeningConfigsSet;
class Vector3Variable;

// A wind. What it blows away comes back with the move that has caused it.
class WindCardReward : public Reward {
  COMPONENT(WindCardReward, Reward)

 public:
  void ClaimReward(int amount, bool isRevertable) override;
  bool TakesTime() const override { return true; }

 protected:
  virtual void Blow(std::vector<Ref<BoardCard>> cards, bool isRevertable, Action then = {});
  void Validate() const override;

  Ref<Template> windTemplate;
};

// A wind whose card flies in first. Whoever has won by then gets something else.
class WindReward : public WindCardReward {
  COMPONENT(WindReward, WindCardReward)

 public:
  void ClaimReward(int amount, bool isRevertable) override;

 protected:
  virtual void ApplyWind(bool isRevertable);

  Ref<Template> windCardTemplate;
  Ref<Vector3Variable> spawnPos;

 private:
  Ref<Reward> replaceReward;
  int replaceRewardAmount = 0;
};

// A wind that a streak pays: its card is held up until all is blown away.
class WindStreakReward : public WindReward {
  COMPONENT(WindStreakReward, WindReward)

 private:
  void Validate() const override;
  void ApplyWind(bool isRevertable) override;

  std::string title;             // key
  Ref<Template> effectTemplate;  // a BoosterCardEffect
  Ref<BoardCardItem> cardItem;   // whose picture it shows
  Ref<TweeningConfigsSet> tweeningSet;
};

// A wind that the player calls: one move of its own.
class WindBoosterReward : public WindReward {
  COMPONENT(WindBoosterReward, WindReward)

 public:
  void ClaimReward(int amount, bool isRevertable) override;

 private:
  void Blow(std::vector<Ref<BoardCard>> cards, bool isRevertable, Action then) override;
};
