#pragma once

#include <vector>

#include "engine/Action.h"
#include "engine/Routine.h"
#include "mechanics/Reward.h"

class RewardSlot;

// Rewards side by side, as popups show them, each in one of the slots that lie below.
class RewardRow : public Component {
  COMPONENT(RewardRow, Component)

 public:
  void Show(const std::vector<RewardWrapper>& rewards);  // as many as there are slots

  // The player has the present at once, and then sees the rewards fly to where they belong, one
  // after the other. A second call does nothing.
  void Collect(Present& present, Action done);

 private:
  Routine FlyCO(Action done);

  std::vector<Ref<RewardSlot>> shown;
  bool isCollected = false;
};
