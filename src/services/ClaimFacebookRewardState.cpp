/*
 * Runs two screens about coins that friends bring. The first shows the amount held by
 * SocialPlatformManager, asks the server for it, and then either hands the coins to
 * CurrencyManager before closing or just closes. The second shows two rewards from FacebookModule
 * and starts the connection, with its own closing as the callback.
 */
#include "services/ClaimFacebookRewardState.h"

#include "engine/Log.h"
#include "engine/Text.h"
#include "library/AmountText.h"
#include "model/FacebookModule.h"
#include "model/ModelManager.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "protocol/Messages.h"
#include "services/SocialPlatformManager.h"

DESCRIBE(ClaimFacebookRewardStateConnector, moneyText)
DESCRIBE(ClaimFacebookRewardState, GetMoney)
DESCRIBE(
    ConnectToFacebookStateConnector, numberCoinsConnectText, numberCoinsInviteText, connectButton)
DESCRIBE(ConnectToFacebookState, Connect)

StartParameterPtr ClaimFacebookRewardState::Sample() {
  Manager::Get<SocialPlatformManager>()->moneyToReward = 1500;
  return nullptr;
}

void ClaimFacebookRewardState::Fill(ClaimFacebookRewardStateConnector& ui) {
  isAsking = false;
  ui.moneyText->SetText(AmountText(Manager::Get<SocialPlatformManager>()->moneyToReward));
}

void ClaimFacebookRewardState::GetMoney() {
  // Further presses while a request is under way, or while the screen is leaving, would ask for
  // the same reward again.
  if (isAsking || IsLeaving()) return;
  Log("[NETWORK_SENDER] Get money");
  // The result of the call becomes the lock: if it is false, the player can press again.
  isAsking = Manager::Get<NetworkManager>()->FacebookClaimRewardRequest(
      {Do(&ClaimFacebookRewardState::AnimateMoney), Do(&ClaimFacebookRewardState::Close)});
}

void ClaimFacebookRewardState::AnimateMoney(const messages::PlayerMessage&) {
  SocialPlatformManager& friends = *Manager::Get<SocialPlatformManager>();
  // The answer can come when the screen's widgets are gone; then there is no text for the coins to
  // start from.
  if (connector()) {
    Manager::Get<CurrencyManager>()->ReceiveCoins(
        friends.moneyToReward, connector()->moneyText->Owner());
  }
  // Runs with or without widgets, and after the amount above was read from the same manager.
  friends.ClaimRewards();
  Close();
}

void ConnectToFacebookState::Fill(ConnectToFacebookStateConnector& ui) {
  const FacebookModule& rewards = *ModelManager::GetModule<FacebookModule>();
  ui.numberCoinsConnectText->SetText(AmountText(rewards.GetConnectReward()));
  ui.numberCoinsInviteText->SetText(AmountText(rewards.GetInviteFriendReward()));
}

void ConnectToFacebookState::Connect() {
  Manager::Get<SocialPlatformManager>()->ConnectToFacebook(
      connector()->connectButton, Do(&ConnectToFacebookState::Close));
}
