/*
 * Looks up three rewards and one level threshold in the shared table, again on each call, so
 * nothing is cached here.
 */
#pragma once

#include "model/ModelModule.h"

class FacebookModule : public ModelModule {
 public:
  int GetInviteFriendReward() const { return settings->GetInt("facebookInviteFriendReward"); }
  int GetConnectReward() const { return settings->GetInt("facebookConnectReward"); }
  int GetTextMessengerEmailReward() const {
    return settings->GetInt("text.messenger.email.reward");
  }
  /* The key ends in "enabled", but its value is returned as a number, not tested for 1 like a
     switch. */
  int GetMinimumLevelProgressOfInvitations() const {
    return settings->GetInt("facebook.level.invitations.enabled");
  }
};
