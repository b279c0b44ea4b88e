#pragma once

#include <optional>

#include "engine/Component.h"

class Animator;
class Button;

// What the garden shows of friends: coins that they have brought, or else how to invite some.
class FriendsOnHub : public Component {
  COMPONENT(FriendsOnHub, Component)

 private:
  void OnStart() override;
  void Update() override;

  Ref<Button> connectButton, rewardButton;
  Ref<Animator> animator;         // plays "RewardReady" and "RewardTaken"
  std::optional<bool> hasReward;  // as it was shown last
};
