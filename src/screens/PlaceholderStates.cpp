#include "engine/Button.h"
#include "screens/ButtonExtension.h"
#include "screens/GenericPopupState.h"

// A screen that is still to come: a popup that says so, and closes. Each gives its name to a type,
// so that whoever opens it by that name does so already as it will stay.
class PlaceholderState : public SolitaireState<GenericPopupStateConnector>,
                         public IClosableUIState {
  COMPONENT(PlaceholderState, SolitaireState<GenericPopupStateConnector>)

 public:
  PlaceholderState() { uiTemplateResource = "screens/GenericPopup"; }

  void CloseStateOnSystemButton() override { Close(); }

 private:
  void Fill(GenericPopupStateConnector& ui) override;
};

#define PLACEHOLDER(Name)                \
  class Name : public PlaceholderState { \
    COMPONENT(Name, PlaceholderState)    \
  };

#define ALL_PLACEHOLDERS(EACH)          \
  EACH(ChooseAccountState)              \
  EACH(ClaimFacebookRewardState)        \
  EACH(ConnectToFacebookState)          \
  EACH(FacebookInviteSuccessfulState)   \
  EACH(InviteFacebookFriendsState)      \
  EACH(SocialPlatformNotificationState) \
  EACH(SurveyState)                     \
  EACH(TwelveTraitsRewardState)         \
  EACH(TwelveTraitsState)

ALL_PLACEHOLDERS(PLACEHOLDER)

DESCRIBE(PlaceholderState)
ALL_PLACEHOLDERS(DESCRIBE)

void PlaceholderState::Fill(GenericPopupStateConnector& ui) {
  ui.Init(*GenericPopupStateParameter::Builder("placeholder.title", "placeholder.description")
               .SetAcceptButton("placeholder.button")
               .SetCharacter(CharacterPosition::Left, 0)
               .Build());
  ui.exitButton->Owner().SetActive(false);
  ButtonExtension::AddClickListener(ui.acceptButton, Do(&PlaceholderState::Close), true);
}
