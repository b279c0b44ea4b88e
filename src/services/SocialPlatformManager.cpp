/*
 * Connects the game with the player's Facebook friends and his Play Games account. Server messages
 * bring rewards, the reminder to save the account, and the login that starts the advertisement
 * check. Connecting to Facebook logs in there first, then tells the game's server, pays a one-time
 * reward and takes over the name. Marks in the preferences keep the reward and the advertisement
 * check from happening twice. Most answers arrive later through callbacks, so the order of steps
 * lies in how these are nested.
 */
#include "services/SocialPlatformManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "framework/GameEvent.h"
#include "framework/PlayerId.h"
#include "game/MinigameManager.h"
#include "model/FacebookModule.h"
#include "model/ModelManager.h"
#include "model/SettingModule.h"
#include "model/TranslationsManager.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"
#include "services/ChooseAccountState.h"
#include "services/GooglePlayGamesServicePlatform.h"
#include "services/InviteFacebookFriendsState.h"
#include "services/SocialPlatformNotificationState.h"

DESCRIBE(SocialPlatformManager, inviteSendEvent, AuthenticateSilently, LogoutFromFacebook)

namespace {

constexpr const char* wasLoggedToFacebook = "facebook.was.logged";  // and was paid for it

const SettingModule& Switches() { return *ModelManager::GetModule<SettingModule>(); }
Preferences& Stored() { return App::Current().preferences(); }

}  // namespace

void SocialPlatformManager::Validate() const {
  // InviteFriends raises this event without checking it, so a missing one has to be caught here.
  if (!inviteSendEvent) throw std::runtime_error("InviteSendEvent is missing");
}

void SocialPlatformManager::Init() {
  NetworkManager::Hear<messages::SocialWindowNotification>(
      Do(&SocialPlatformManager::OpenSocialPlatformNotification));
  NetworkManager::Hear<messages::FbRewardNotification>(Do(&SocialPlatformManager::ShowReward));
  NetworkManager::Hear<messages::LoginResponse>(Do(&SocialPlatformManager::TrackFacebookAds));
}

// ---- The account

void SocialPlatformManager::AuthenticateSilently() {
  // With the switch off in the model, the platform isn't even asked.
  if (Switches().IsSocialPlatformEnabled()) {
    Get<GooglePlayGamesServicePlatform>()->AuthenticateSilently();
  }
}

AccountSlot::AccountSlotParams SocialPlatformManager::CurrentAccount() const {
  const CurrencyManager& owned = *Get<CurrencyManager>();
  // The parts come from different places: the ids from the preferences and Play Games, the rest
  // from the game's own managers. The field called keys is filled with the stars.
  return {.authId = Stored().GetString("player auth id"),
      .id = Get<IPlayGames>()->UserId(),
      .name = PlayerId::GetName(),
      .level = TheLevel().GetLevelProgress(),
      .currency = owned.coinsAmount,
      .keys = owned.starsAmount};
}

void SocialPlatformManager::OpenAccountResolver(const AccountSlot::AccountSlotParams& connected) {
  auto accounts = std::make_shared<ChooseAccountStateParam>();
  accounts->current = CurrentAccount();
  accounts->connected = connected;
  TheScreens().PushState<ChooseAccountState>(accounts);
}

void SocialPlatformManager::OpenSocialPlatformNotification(
    const messages::SocialWindowNotification&) {
  // The popup isn't pushed as the message arrives; the push is queued under the main hub's name.
  TheScreens().EnqueueState(
      "MainHubState", Do([] { TheScreens().PushState<SocialPlatformNotificationState>(); }));
}

// ---- Friends

bool SocialPlatformManager::IsFriendsButtonVisible() const {
  const int progressToInvite =
      ModelManager::GetModule<FacebookModule>()->GetMinimumLevelProgressOfInvitations();
  // The minimum itself is enough: with 10 demanded, a progress of 10 shows the button and 9
  // doesn't.
  return Switches().IsViralFeatureButtonEnabled() && TheLevel().levelProgress >= progressToInvite;
}

bool SocialPlatformManager::IsConnectedToFacebook() const { return Get<IFacebook>()->IsLoggedIn(); }

void SocialPlatformManager::ConnectToFacebook(Ref<SceneObject> button, Action onConnected) {
  Get<IFacebook>()->LogIn(Do([=, this](const FacebookResult& result) {
    if (result.isCancelled) return Log("FACEBOOK LOGIN - cancel");
    if (!result.error.empty()) return LogError("FACEBOOK LOGIN - error: " + result.error);
    Log("FACEBOOK LOGIN - success!");
    // The reward is handled before the caller's action runs. The server's answer and the name may
    // arrive later still, so that action must not count on them.
    OnConnected(button);
    onConnected();
  }));
}

void SocialPlatformManager::OnConnected(Ref<SceneObject> button) {
  IFacebook& facebook = *Get<IFacebook>();
  // The inviters are fetched only once the server has answered the login, so the thanks for them
  // can't reach it ahead of the login.
  Get<NetworkManager>()->FacebookLogin(
      facebook.FacebookId(), Do([this](const messages::FacebookResponse&) {
        Get<IFacebook>()->GetAppRequests(Do(&SocialPlatformManager::ThankInviters));
      }));
  GetReward(button);
  facebook.GetName(Do(&SocialPlatformManager::SetFacebookName));
}

// The server books it as well.
void SocialPlatformManager::GetReward(Ref<SceneObject> button) {
  if (Stored().GetInt(wasLoggedToFacebook) == 1) return;
  // Marked before the coins are given, so a second login finds the 1 and pays nothing. Logging out
  // doesn't clear the mark.
  Stored().SetInt(wasLoggedToFacebook, 1);
  Get<CurrencyManager>()->ReceiveCoins(
      ModelManager::GetModule<FacebookModule>()->GetConnectReward(), button);
}

void SocialPlatformManager::SetFacebookName(const std::string& name) {
  // The stored name uses "@" to divide name and character, so the name itself must not contain
  // one. "Ann@home" is cut to "Ann", and a name without "@" stays whole because find then returns
  // npos. "@home" leaves nothing, and the stored name is kept as it was.
  const std::string plainName = name.substr(0, name.find('@'));
  if (!plainName.empty()) {
    Stored().SetString("player name", plainName + "@" + PlayerId::GetPlayerCharacter());
  }
}

// Each once, in their order: the server thanks only the first ones.
void SocialPlatformManager::ThankInviters(const std::vector<std::string>& senders) {
  std::vector<std::string> friends;
  for (const std::string& sender : senders) {
    // From a, b, a the list becomes a, b. A sorted set would also drop the repeat, but lose the
    // order.
    if (!std::ranges::count(friends, sender)) friends.push_back(sender);
  }
  if (!friends.empty()) Get<NetworkManager>()->FacebookFriendsInvitations(friends);
}

void SocialPlatformManager::LogoutFromFacebook() {
  // The id is read while he is still logged in, and the local logout waits for the server's
  // answer. Until that comes, IsConnectedToFacebook still goes by the old login.
  Get<NetworkManager>()->FacebookLogout(Get<IFacebook>()->FacebookId(),
      Do([](const messages::FacebookResponse&) { Get<IFacebook>()->LogOut(); }));
}

void SocialPlatformManager::InviteFriends(Callback<const AppRequestResult&> onResult) {
  const std::string text = Translate("native.share.message.title", "play");
  Get<IFacebook>()->AppRequest(text, text, Do([=, this](const AppRequestResult& result) {
    if (result.isCancelled) {
      Log("FACEBOOK INVITE - cancel");
    } else if (!result.error.empty()) {
      Log("FACEBOOK INVITE - error");
    } else if (!result.request.empty()) {
      Log("FACEBOOK INVITE - success!");
      // One event for each friend: three ids in the result raise it three times. A result with
      // neither an error nor a request id raises nothing.
      for (size_t i = 0; i < result.to.size(); ++i) inviteSendEvent->Raise();
    }
    // The caller hears of every outcome, also of a cancel or an error, unlike with
    // ConnectToFacebook. It has to look into the result itself.
    onResult(result);
  }));
}

void SocialPlatformManager::OpenViralFeature(bool wasBought, Action callback) {
  // Who has bought something gets no offer, and the callback runs before this method returns.
  if (wasBought) return callback();
  CurrencyManager::OfferFriends(std::move(callback));
}

void SocialPlatformManager::ShowReward(const messages::FbRewardNotification& news) {
  // The new sum replaces the old one and isn't added: 20 followed by 50 leaves 50.
  moneyToReward = news.reward();
}

void SocialPlatformManager::TrackFacebookAds(const messages::LoginResponse&) {
  constexpr const char* wasAsked = "facebook.ads.campaign.tracking.registration";
  if (Stored().GetInt(wasAsked) == 1) return;
  // Marked before the link is asked for, so later logins don't ask again, even if no answer ever
  // comes.
  Stored().SetInt(wasAsked, 1);
  Get<IFacebook>()->FetchDeferredAppLink(Do([](const AppLink& link) {
    Get<NetworkManager>()->SendFacebookTrackingEvent(link.url, link.targetUrl);
  }));
}
