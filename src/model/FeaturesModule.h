/*
 * Answers switches from the shared table, which is read again on each call. A switch is on only
 * when its number is exactly 1, so 0, 2 and -1 count as off, unlike with a test for not zero.
 */
#pragma once

#include "model/ModelModule.h"

class FeaturesModule : public ModelModule {
 public:
  bool ArePushNotificationsEnabled() const { return IsOne("push.notifications.enabled"); }
  bool AreDailyDealsEnabled() const { return IsOne("dailydeals.enabled"); }
  bool IsDailyDealsAlternativeMainIconEnabled() const {
    return IsOne("dailydeals.main.icon.alternative");
  }
  bool AreAlternativeStreakRewardSpritesEnabled() const {
    return IsOne("streakrewards.reward.icon.alternative");
  }
  bool ArePowerUpAnimationsEnabled() const { return IsOne("powerup.animation.enabled"); }
  bool IsAlternativePowerUpAnimationEnabled() const {
    return IsOne("powerup.animation.alternative");
  }
  bool AreNotebookRewardsEnabled() const { return IsOne("notebook.rewards.enabled"); }
};
