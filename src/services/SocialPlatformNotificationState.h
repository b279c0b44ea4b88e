#pragma once

#include "screens/UIConnectedState.h"

class AccountSlot;

class SocialPlatformNotificationStateConnector : public UIConnector {
  COMPONENT(SocialPlatformNotificationStateConnector, UIConnector)

 public:
  Ref<AccountSlot> account;
};

// Reminds the player of what there is to lose, and offers to sign in.
class SocialPlatformNotificationState
    : public SolitaireState<SocialPlatformNotificationStateConnector> {
  COMPONENT(
      SocialPlatformNotificationState, SolitaireState<SocialPlatformNotificationStateConnector>)

 private:
  void Fill(SocialPlatformNotificationStateConnector& ui) override;
  void Save();
};
