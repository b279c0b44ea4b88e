/*
 * Invites friends through Facebook, or anybody by a link that is put on the clipboard. The main
 * button connects first and invites once there is a connection. After a sent request the callback
 * stores the number of friends, sets isSendingMessage and shares the link as well; UpdateState
 * then sees the flag and closes the screen. ShareLink on its own leaves the flag alone, so the
 * screen stays open.
 */
#include "services/InviteFacebookFriendsState.h"

#include "engine/App.h"
#include "engine/Button.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "framework/PlayerId.h"
#include "library/AmountText.h"
#include "library/Clipboard.h"
#include "library/StringExtensions.h"
#include "model/FacebookModule.h"
#include "model/ModelManager.h"
#include "model/TranslationsManager.h"
#include "net/NetworkManager.h"
#include "screens/BlockInputType.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"
#include "services/AppsFlyerManager.h"
#include "services/SocialPlatformManager.h"

DESCRIBE(InviteFacebookFriendsStateConnector, inviteButton, facebookCoinsAmountText, badgeText1,
    badgeText2, inviteButtonText)
DESCRIBE(InviteFacebookFriendsState, CloseWithAction, ConnectOrInvite, ShareLink)
DESCRIBE(FacebookInviteSuccessfulState)

static SocialPlatformManager& Social() { return *Manager::Get<SocialPlatformManager>(); }

// The badge has a line for the first word, and one for the others.
void InviteFacebookFriendsStateConnector::Init() {
  facebookCoinsAmountText->SetText(
      AmountText(ModelManager::GetModule<FacebookModule>()->GetInviteFriendReward()));
  const std::string badge = Translate("facebook.free.coins", "free coins");
  // "free gold coins" becomes "FREE" and "GOLD COINS". Without a blank, find returns npos, which
  // the minimum turns into the length: the first line gets the whole text and the second an empty
  // one. The same limit below keeps substr from throwing.
  const size_t blank = std::min(badge.find(' '), badge.size());
  badgeText1->SetText(StringExtensions::ToUpper(badge.substr(0, blank)));
  badgeText2->SetText(StringExtensions::ToUpper(badge.substr(std::min(blank + 1, badge.size()))));
  ChangeButtonName();
}

void InviteFacebookFriendsStateConnector::ChangeButtonName() {
  inviteButtonText->SetText(Translate(
      Social().IsConnectedToFacebook() ? "facebook.speak.up.invite" : "settings.facebook"));
}

void InviteFacebookFriendsState::Fill(InviteFacebookFriendsStateConnector& ui) {
  // A flag left over from an earlier showing would close the screen at its first UpdateState.
  isSendingMessage = false;
  inputLock = App::State<InputLocks>().Take(BlockInputType::All);
  ui.Init();
}

void InviteFacebookFriendsState::CloseWithAction() {
  Leave(Do([this] {
    TheScreens().Close(*this);
    startParam->onCloseAction();
  }));
}

// ---- Friends of Facebook

void InviteFacebookFriendsState::ConnectOrInvite() {
  if (Social().IsConnectedToFacebook()) {
    return Social().InviteFriends(Do(&InviteFacebookFriendsState::InviteFriendsCallback));
  }
  const auto ui = connector();
  // ChangeButtonName asks again whether there is a connection, so the label is right whether
  // connecting worked or not.
  Social().ConnectToFacebook(
      ui->inviteButton->Owner(), ui->Do(&InviteFacebookFriendsStateConnector::ChangeButtonName));
}

void InviteFacebookFriendsState::InviteFriendsCallback(const AppRequestResult& result) {
  // Whoever cancels stays on this screen and can try again; an error or an empty request closes it
  // and runs onCloseAction.
  if (result.isCancelled) return;
  if (!result.error.empty() || result.request.empty()) return CloseWithAction();
  // Set before the flag, because CloseAfterInvitation chooses by this number.
  numberOfInvites = result.to.size();
  isSendingMessage = true;
  ShareLink();
}

// ---- Anybody else

void InviteFacebookFriendsState::ShareLink() {
  // The link is handed to the callback, and only then is there a text to share.
  Manager::Get<AppsFlyerManager>()->GenerateInviteLink(
      PlayerId::GetId(), Do([this](const std::string& link) {
        Log("Share");
        ShareText(Translate("native.share.message.subject") + "\n" + link);
      }));
}

// Desktops have no programs that take a message from others. It waits to be pasted.
void InviteFacebookFriendsState::ShareText(const std::string& text) {
  Manager::Get<NetworkManager>()->SendViralInviteDatapileEvent("");
  Clipboard::SetClipBoard(text);
  GenericPopupStateParameter::Builder(
      "native.share.system.popup.title", "native.share.copied", startParam->canvas)
      .SetAcceptButton("ok")
      .SetCharacter(CharacterPosition::Left, 2)
      .Push();
}

void InviteFacebookFriendsState::UpdateState() {
  SolitaireState::UpdateState();
  // The exchange clears the flag as it reads it, so one invitation closes the screen once.
  if (std::exchange(isSendingMessage, false)) CloseAfterInvitation();
}

void InviteFacebookFriendsState::CloseAfterInvitation() {
  // A request that names no recipients closes without the success screen.
  if (numberOfInvites == 0) return Close();
  LeaveFor("FacebookInviteSuccessfulState", std::make_shared<StartParameter>(startParam->canvas));
}
