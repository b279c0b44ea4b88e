/*
 * Fills the settings screen from the player's identity, the app version, the social manager and
 * the settings module, and leads on to other screens. The values are read once, when the screen is
 * filled. Profile, shop, help and invitations leave for another state, while support and rating
 * open something without leaving this one.
 */
#include "services/SettingsState.h"

#include "engine/Image.h"
#include "engine/Text.h"
#include "engine/WebPage.h"
#include "framework/PlayerId.h"
#include "framework/RuntimePlayerSettings.h"
#include "model/ModelManager.h"
#include "model/SettingModule.h"
#include "model/TranslationsManager.h"
#include "screens/StateMachineManager.h"
#include "services/HelpshiftManager.h"
#include "services/SocialPlatformManager.h"

DESCRIBE(SettingsStateConnector, avatar, playerName, playerId, gameVersion, facebookText,
    facebookButton, socialPlatform)
DESCRIBE(SettingsState, EditProfile, OpenStore, OpenHelp, InviteFriends, AskSupport, RateUs)

static const SettingModule& Model() { return *ModelManager::GetModule<SettingModule>(); }

void SettingsState::Fill(SettingsStateConnector& ui) {
  ui.avatar->SetPicture(PlayerId::GetPlayerSprite());
  const std::string name = PlayerId::GetDisplayName();
  ui.playerName->SetText(name.empty() ? Translate("settings.no.name") : name);
  ui.playerId->SetText(Translate("settings.player.id") + " " + PlayerId::GetId());
  // The "v" goes behind the number: 1.2 is shown as "1.2v".
  ui.gameVersion->SetText(
      Translate("settings.game.version") + " " + RuntimePlayerSettings::AppVersion() + "v");

  const SocialPlatformManager& friends = *Manager::Get<SocialPlatformManager>();
  ui.facebookButton->SetActive(friends.IsFriendsButtonVisible());
  // The same button serves both cases: a connected player reads the call to invite, the others the
  // offer to connect.
  ui.facebookText->SetText(Translate(
      friends.IsConnectedToFacebook() ? "facebook.speak.up.invite" : "settings.facebook"));
  ui.socialPlatform->SetActive(Model().IsSocialPlatformEnabled());
}

void SettingsState::EditProfile() {
  LeaveFor("PlayerAvatarState", std::make_shared<StartParameter>());
}

void SettingsState::OpenStore() { LeaveFor("ShopState"); }
void SettingsState::OpenHelp() { LeaveFor("HelpState", std::make_shared<StartParameter>()); }

void SettingsState::InviteFriends() {
  // With the viral feature switched off in the model there is no invitation screen to go to, so
  // this one just closes.
  if (!Model().IsViralFeatureButtonEnabled()) return Close();
  LeaveFor("InviteFacebookFriendsState", std::make_shared<StartParameter>());
}

void SettingsState::AskSupport() { Manager::Get<HelpshiftManager>()->ShowFAQs(); }
void SettingsState::RateUs() { OpenWebPage(Model().GetLinkToStore()); }
