/*
 * Declares a screen for collecting coins from friends and one for connecting, each with a
 * connector that holds its widgets. The collecting screen can also be closed by the system button,
 * which takes the same way as its own button.
 */
#pragma once

#include "protocol/MessageTypes.h"
#include "screens/UIConnectedState.h"

class Text;

class ClaimFacebookRewardStateConnector : public UIConnector {
  COMPONENT(ClaimFacebookRewardStateConnector, UIConnector)

 public:
  Ref<Text> moneyText;
};

// Friends have brought coins, and the player collects them.
class ClaimFacebookRewardState : public SolitaireState<ClaimFacebookRewardStateConnector>,
                                 public IClosableUIState {
  COMPONENT(ClaimFacebookRewardState, SolitaireState<ClaimFacebookRewardStateConnector>)

 public:
  // Leaving this way collects too: GetMoney sends the request, and the screen closes when the
  // answer calls back.
  void CloseStateOnSystemButton() override { GetMoney(); }
  StartParameterPtr Sample() override;

 private:
  void Fill(ClaimFacebookRewardStateConnector& ui) override;
  void GetMoney();
  // The message stays unnamed because the amount comes from SocialPlatformManager, not from the
  // answer.
  void AnimateMoney(const messages::PlayerMessage&);

  // While true, GetMoney returns at once; Fill sets it back.
  bool isAsking = false;
};

class ConnectToFacebookStateConnector : public UIConnector {
  COMPONENT(ConnectToFacebookStateConnector, UIConnector)

 public:
  Ref<Text> numberCoinsConnectText, numberCoinsInviteText;
  Ref<SceneObject> connectButton;
};

// What friends bring: coins for connecting, and more for each invitation. Nothing opens it yet.
class ConnectToFacebookState : public SolitaireState<ConnectToFacebookStateConnector> {
  COMPONENT(ConnectToFacebookState, SolitaireState<ConnectToFacebookStateConnector>)

 private:
  void Fill(ConnectToFacebookStateConnector& ui) override;
  void Connect();
};
