/*
 * Shows the account on this device, as the social manager puts it together. Saving leaves the
 * popup, and the action handed to that closes it first and then starts the Play Games sign-in.
 */
#include "services/SocialPlatformNotificationState.h"

#include "screens/StateMachineManager.h"
#include "services/AccountSlot.h"
#include "services/GooglePlayGamesServicePlatform.h"
#include "services/SocialPlatformManager.h"

DESCRIBE(SocialPlatformNotificationStateConnector, account)
DESCRIBE(SocialPlatformNotificationState, Save)

void SocialPlatformNotificationState::Fill(SocialPlatformNotificationStateConnector& ui) {
  ui.account->Setup(Manager::Get<SocialPlatformManager>()->CurrentAccount());
}

void SocialPlatformNotificationState::Save() {
  Leave(Do([this] {
    TheScreens().Close(*this);
    Manager::Get<GooglePlayGamesServicePlatform>()->Authenticate();
  }));
}
