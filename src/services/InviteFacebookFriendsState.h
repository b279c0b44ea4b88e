#pragma once

#include "engine/Hold.h"
#include "player/InviteFacebookFriendsStateParameter.h"
#include "screens/UIConnectedState.h"
#include "services/SignInServices.h"

class Button;
class Text;

class InviteFacebookFriendsStateConnector : public UIConnector {
  COMPONENT(InviteFacebookFriendsStateConnector, UIConnector)

 public:
  void Init();
  void ChangeButtonName();  // who isn't connected yet can't invite

  Ref<Button> inviteButton;

 private:
  Ref<Text> facebookCoinsAmountText, badgeText1, badgeText2, inviteButtonText;
};

// Friends bring coins. The player connects to Facebook, invites those who don't play yet, and sends
// a link to whomever he likes.
class InviteFacebookFriendsState : public SolitaireState<InviteFacebookFriendsStateConnector,
                                       InviteFacebookFriendsStateParameter>,
                                   public IClosableUIState {
  COMPONENT(InviteFacebookFriendsState,
      SolitaireState<InviteFacebookFriendsStateConnector, InviteFacebookFriendsStateParameter>)

 public:
  void UpdateState() override;
  void FinishState() override { inputLock.reset(); }
  void CloseStateOnSystemButton() override { CloseWithAction(); }

 private:
  void Fill(InviteFacebookFriendsStateConnector& ui) override;
  void CloseWithAction();
  void ConnectOrInvite();
  void InviteFriendsCallback(const AppRequestResult& result);
  void ShareLink();
  void ShareText(const std::string& text);
  void CloseAfterInvitation();

  Hold inputLock;
  bool isSendingMessage = false;  // friends have been invited, and their message is being sent
  size_t numberOfInvites = 0;
};

// Friends have been invited.
class FacebookInviteSuccessfulState : public SolitaireState<>, public IClosableUIState {
  COMPONENT(FacebookInviteSuccessfulState, SolitaireState<>)

 public:
  void CloseStateOnSystemButton() override { Close(); }
};
