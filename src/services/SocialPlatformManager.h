#pragma once

#include <string>
#include <vector>

#include "framework/Manager.h"
#include "protocol/MessageTypes.h"
#include "services/AccountSlot.h"
#include "services/SignInServices.h"

class GameEvent;

// The player's friends, and his account on other devices. The model switches both on, since they
// need services of others (SignInServices.h).
class SocialPlatformManager : public Manager {
  COMPONENT(SocialPlatformManager, Manager)

 public:
  void Init() override;

  // ---- His account
  void AuthenticateSilently();  // at the start of the game
  AccountSlot::AccountSlotParams CurrentAccount() const;
  void OpenAccountResolver(const AccountSlot::AccountSlotParams& connected);  // he has two

  // ---- Friends
  bool IsFriendsButtonVisible() const;
  bool IsConnectedToFacebook() const;
  // Pays once on this device; the coins fly from `button`. Nothing is called when it fails.
  void ConnectToFacebook(Ref<SceneObject> button, Action onConnected);
  void LogoutFromFacebook();  // as soon as the server knows
  // Each friend raises inviteSendEvent.
  void InviteFriends(Callback<const AppRequestResult&> onResult);

  // For who leaves the shop with empty hands: friends bring coins, too. `callback` runs when that
  // popup has closed, or at once when there is none.
  void OpenViralFeature(bool wasBought, Action callback);

  void ClaimRewards() { moneyToReward = 0; }
  int moneyToReward = 0;  // coins that invitations have brought, not collected yet

 private:
  void OpenSocialPlatformNotification(const messages::SocialWindowNotification&);
  void ShowReward(const messages::FbRewardNotification& news);
  void TrackFacebookAds(const messages::LoginResponse&);  // once an install
  void OnConnected(Ref<SceneObject> button);
  void GetReward(Ref<SceneObject> button);
  void SetFacebookName(const std::string& name);
  void ThankInviters(const std::vector<std::string>& senders);
  void Validate() const override;

  Ref<GameEvent> inviteSendEvent;
};
