/*
 * Chooses in each Update between the invite button and the reward button, and triggers an
 * animation when the reward comes or goes. Presses go through Park, which opens the screen by way
 * of the hub's state.
 */
#include "services/FriendsOnHub.h"

#include "engine/Animator.h"
#include "engine/Button.h"
#include "screens/ButtonExtension.h"
#include "screens/StateMachineManager.h"
#include "services/SocialPlatformManager.h"
#include "story/GardenManager.h"

DESCRIBE(FriendsOnHub, connectButton, rewardButton, animator)

static void Park(const char* screen) {
  if (!Manager::Get<GardenManager>()->TakesPresses()) return;
  // The callback keeps only the pointer, so the name must outlive the wait; both callers pass
  // literals.
  TheScreens().EnqueueState(
      "MainHubState", TheScreens().Do([screen] { TheScreens().PushState(screen); }));
}

void FriendsOnHub::OnStart() {
  if (!Manager::Contains<SocialPlatformManager>())
    return SetEnabled(false);  // it is only looked at
  ButtonExtension::AddClickListener(
      connectButton, Do([] { Park("InviteFacebookFriendsState"); }), true);
  ButtonExtension::AddClickListener(
      rewardButton, Do([] { Park("ClaimFacebookRewardState"); }), true);
}

// A popup would hide the change.
void FriendsOnHub::Update() {
  if (!GardenManager::IsOnTop()) return;

  const SocialPlatformManager& friends = *Manager::Get<SocialPlatformManager>();
  const bool isVisible = friends.IsFriendsButtonVisible();
  const bool hasRewardNow = isVisible && friends.moneyToReward > 0;
  rewardButton->Owner().SetActive(hasRewardNow);
  connectButton->Owner().SetActive(isVisible && !hasRewardNow);
  // At the first Update there is no earlier value: a reward that is already there still plays
  // "RewardReady", while its absence plays nothing.
  const std::optional<bool> before = std::exchange(hasReward, hasRewardNow);
  if (hasRewardNow && before != true) animator->Trigger("RewardReady");
  if (!hasRewardNow && before == true) animator->Trigger("RewardTaken");
}
